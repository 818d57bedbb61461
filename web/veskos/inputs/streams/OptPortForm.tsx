import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { useDraft } from '../../../kit/form/useDraft';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { type AddressFlaws, findAddressFlaws } from '../../device/network/addressFlaws';
import { NetworkAddressForm } from '../../device/network/NetworkAddressForm';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { applyOptPortNetwork, DYNAMIC_NETWORK_DEFAULT, OPT_NETWORK_DEFAULTS, type PortNetwork } from './optPortNetwork';
import './streams.css';

interface OptPortFormProps {
  port: DeviceInterface;
  role: PortRole;
  /** The port that carries the same stream. */
  other: DeviceInterface | undefined;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
}

const NETWORK_MODES: readonly { value: DhcpMode; labelId: MessageId }[] = [
  { value: DhcpMode.static, labelId: 'device-info-network-static' },
  { value: DhcpMode.dynamic, labelId: 'device-info-network-dynamic' },
];

/** The addresses of one optical port. */
export function OptPortForm({ port, role, other, obstacle }: OptPortFormProps) {
  const formatMessage = useFormatMessage();
  const [resetCount, setResetCount] = useState(0);
  const [flaws, setFlaws] = useState<AddressFlaws>({});
  const [isAsking, setAsking] = useState(false);
  const { dhcp = DhcpMode.static, ip, netmask, gateway } = port.netInfo ?? OPT_NETWORK_DEFAULTS[role];
  const stored: PortNetwork = { dhcp, ip, netmask, gateway };
  function resetForm(): void {
    setResetCount((count) => count + 1);
    setFlaws({});
  }
  const send = (wanted: PortNetwork) => applyOptPortNetwork({ port, other }, wanted, resetForm);
  const draft = useDraft(stored, `${port.sn} ${port.interfaceId} ${resetCount}`, { apply: send });
  const { value } = draft;
  const isStatic = value.dhcp === DhcpMode.static;
  const isDisabled = obstacle !== undefined || draft.isApplying;

  function change(part: Partial<PortNetwork>): void {
    setFlaws((old) => Object.fromEntries(Object.entries(old).filter(([field]) => !(field in part))));
    void draft.setting.set(draft.things, (before) => ({ ...before, ...part }));
  }
  function apply(): void {
    const found = isStatic ? findAddressFlaws(value) : {};
    setFlaws(found);
    if (Object.keys(found).length === 0) void draft.apply();
  }
  function chooseMode(mode: DhcpMode): void {
    const fixed = dhcp === DhcpMode.static ? stored : OPT_NETWORK_DEFAULTS[role];
    change(mode === DhcpMode.dynamic ? DYNAMIC_NETWORK_DEFAULT : fixed);
  }

  const modeLabel = formatMessage({ id: 'opt-address-mode' });
  const title = formatMessage({
    id: role === PortRole.main ? 'device-video-main-IP-setting' : 'device-video-backup-IP-setting',
  });
  return (
    <fieldset className="stream-form" data-role={PortRole[role]} title={obstacle}>
      <legend>{title}</legend>
      <div className="fenn-field-row" data-field="dhcp">
        <span className="fenn-field-label">{modeLabel}</span>
        <SelectWithSuffix
          aria-label={`${title}: ${modeLabel}`}
          value={value.dhcp}
          disabled={isDisabled}
          options={NETWORK_MODES.map(({ value: mode, labelId }) => ({
            value: mode,
            label: formatMessage({ id: labelId }),
          }))}
          onChange={(mode) => chooseMode(Number(mode))}
        />
      </div>
      <NetworkAddressForm
        networkInfo={value}
        errors={flaws}
        disabled={isDisabled || !isStatic}
        showRequiredIcon={isStatic}
        onChangeIp={(next) => change({ ip: next })}
        onChangeMask={(next) => change({ netmask: next })}
        onChangeGateway={(next) => change({ gateway: next })}
      />
      <div className="stream-actions">
        <KitButton disabled={isDisabled} onClick={() => setAsking(true)}>
          {formatMessage({ id: 'device-info-network-reset' })}
        </KitButton>
        <KitButton type="primary" disabled={isDisabled || !draft.isChanged} loading={draft.isApplying} onClick={apply}>
          {formatMessage({ id: 'common-action-apply' })}
        </KitButton>
      </div>
      {isAsking && (
        <ActionDialog
          titleId="device-info-network-reset"
          onClose={() => setAsking(false)}
          // How it went is told in the same way as for addresses that were typed.
          act={async () => {
            if (await send(OPT_NETWORK_DEFAULTS[role])) resetForm();
            return undefined;
          }}
        >
          <p>{formatMessage({ id: 'device-info-network-reset-tips' })}</p>
        </ActionDialog>
      )}
    </fieldset>
  );
}

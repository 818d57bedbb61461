import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { applyByEnter } from '../../../kit/form/applyByEnter';
import { useDraft } from '../../../kit/form/useDraft';
import { withoutChange } from '../../../kit/form/withoutChange';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { type AddressFlaws, findAddressFlaws } from '../../device/network/addressFlaws';
import { fillGateway } from '../../device/network/fillGateway';
import { OPT_NETWORK_DEFAULTS, type PortNetwork, toPortNetwork } from '../../device/network/portNetwork';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { applyOptPortNetwork } from './optPortNetwork';
import { PortNetworkFields } from './PortNetworkFields';
import './streams.css';

interface OptPortFormProps {
  port: DeviceInterface;
  role: PortRole;
  /** The port that carries the same stream. */
  other: DeviceInterface | undefined;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
}

/** Keeps the fixed addresses that were typed while others change. Those that come from the network replace them. */
function keepEdits(stored: PortNetwork, edited: PortNetwork, before: PortNetwork): PortNetwork {
  const kept = withoutChange(stored, edited, before);
  return kept.dhcp === DhcpMode.static ? kept : stored;
}

const left = keepDrafts<PortNetwork>();

/** The addresses of one optical port. */
export function OptPortForm({ port, role, other, obstacle }: OptPortFormProps) {
  const formatMessage = useFormatMessage();
  const [flaws, setFlaws] = useState<AddressFlaws>({});
  const [isAsking, setAsking] = useState(false);
  const stored = toPortNetwork(port) ?? OPT_NETWORK_DEFAULTS[role];
  function resetForm(): void {
    draft.reset();
    setFlaws({});
  }
  const send = (wanted: PortNetwork, opened?: PortNetwork) =>
    applyOptPortNetwork({ port, other }, wanted, resetForm, opened);
  const draft = useDraft(stored, `${port.sn} ${port.interfaceId}`, {
    apply: (wanted) => send(fillGateway(wanted), stored),
    keepEdits,
    left,
  });
  const { value } = draft;
  const isStatic = value.dhcp === DhcpMode.static;
  const isDisabled = obstacle !== undefined || draft.isApplying;

  function change(part: Partial<PortNetwork>): void {
    setFlaws((old) => Object.fromEntries(Object.entries(old).filter(([field]) => !(field in part))));
    void draft.setting.set(draft.things, (before) => ({ ...before, ...part }));
  }
  function apply(): void {
    const found = isStatic ? findAddressFlaws(fillGateway(value)) : {};
    setFlaws(found);
    if (Object.keys(found).length === 0) void draft.apply();
  }

  const title = formatMessage({
    id: role === PortRole.main ? 'device-video-main-IP-setting' : 'device-video-backup-IP-setting',
  });
  return (
    <fieldset className="stream-form" data-role={PortRole[role]} title={obstacle} onKeyDown={applyByEnter}>
      <legend>{title}</legend>
      <PortNetworkFields
        title={title}
        role={role}
        value={value}
        stored={stored}
        flaws={flaws}
        isDisabled={isDisabled}
        onChange={change}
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
          // The reset tells its outcome itself, as for addresses that were typed, so the dialog has nothing to show.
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

import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import type { AddressFlaws } from '../../device/network/addressFlaws';
import { NetworkAddressForm } from '../../device/network/NetworkAddressForm';
import { DYNAMIC_NETWORK_DEFAULT, OPT_NETWORK_DEFAULTS, type PortNetwork } from '../../device/network/portNetwork';
import { DhcpMode, type PortRole } from '../../foundation/enums/ports';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

interface PortNetworkFieldsProps {
  /** The name of the port. */
  title: string;
  role: PortRole;
  value: PortNetwork;
  /** The addresses that the device has now. */
  stored: PortNetwork;
  flaws: AddressFlaws;
  /** False when another port or machine has the address. */
  isFree?: boolean;
  isDisabled: boolean;
  onChange(part: Partial<PortNetwork>): void;
}

const NETWORK_MODES: readonly { value: DhcpMode; labelId: MessageId }[] = [
  { value: DhcpMode.static, labelId: 'device-info-network-static' },
  { value: DhcpMode.dynamic, labelId: 'device-info-network-dynamic' },
];

/** Where the addresses of a port come from, and the addresses themselves where they are fixed. */
export function PortNetworkFields(props: PortNetworkFieldsProps) {
  const { title, role, value, stored, flaws, isFree, isDisabled, onChange } = props;
  const formatMessage = useFormatMessage();
  const isStatic = value.dhcp === DhcpMode.static;
  const modeLabel = formatMessage({ id: 'opt-address-mode' });

  function chooseMode(mode: DhcpMode): void {
    const fixed = stored.dhcp === DhcpMode.static ? stored : OPT_NETWORK_DEFAULTS[role];
    onChange(mode === DhcpMode.dynamic ? DYNAMIC_NETWORK_DEFAULT : fixed);
  }
  return (
    <>
      <div className="fenn-field-row" data-field="dhcp">
        <span className="fenn-field-label">{modeLabel}</span>
        <SelectWithSuffix
          aria-label={`${title}${colon()}${modeLabel}`}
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
        ipRepeatVerifyStatus={isFree}
        disabled={isDisabled || !isStatic}
        showRequiredIcon={isStatic}
        onChangeIp={(next) => onChange({ ip: next })}
        onChangeMask={(next) => onChange({ netmask: next })}
        onChangeGateway={(next) => onChange({ gateway: next })}
      />
    </>
  );
}

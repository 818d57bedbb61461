/*
 * Draws one network port with its DHCP choice, its three addresses and the buttons to apply or
 * reset them. It has no state of its own: what is shown comes from settings, and each edit goes up
 * through a callback and returns as new settings. A port that follows the other is locked and has
 * no buttons, since it is not applied by itself. The address fields are also locked on DHCP and
 * while a request is running.
 */
import { Radio } from 'antd';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { applyByEnter } from '../../../../kit/form/applyByEnter';
import type { AddressFlaws } from '../../../device/network/addressFlaws';
import { type NetworkAddresses, NetworkAddressForm } from '../../../device/network/NetworkAddressForm';
import { EthernetPort } from '../../../foundation/enums/consoleSettings';
import { DhcpMode } from '../../../foundation/enums/ports';
import { colon } from '../../../foundation/messages/colon';
import type { EthernetPortSettings } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

interface EthernetPortPanelProps {
  settings: EthernetPortSettings;
  /** Whether this port has the addresses of the other one. */
  follows: boolean;
  isBusy: boolean;
  /**
   * Without an edit there is nothing to send, so the apply button stays disabled.
   */
  isEdited: boolean;
  /** Whether the other port has the same address. */
  isRepeated: boolean;
  /**
   * Undefined when no flaws are known for this port, which is also the case after each edit.
   */
  flaws: AddressFlaws | undefined;
  /**
   * Gets only the field that changed, such as the netmask alone, and the owner of the draft merges
   * it in.
   */
  onType(part: Partial<NetworkAddresses>): void;
  onChooseDhcp(dhcp: DhcpMode): void;
  onApply(): void;
  onReset(): void;
}

/** The fields for the addresses of one network port of the console. */
export function EthernetPortPanel(props: EthernetPortPanelProps) {
  const { settings, follows, isBusy, isEdited, isRepeated, flaws, onType, onApply, onReset } = props;
  const formatMessage = useFormatMessage();
  // On DHCP the addresses are not typed by hand, so the fields are locked, the sign for required
  // fields is gone and the reset is disabled.
  const isOnDhcp = settings.dhcp === DhcpMode.dynamic;
  const name = formatMessage({
    id: settings.index === EthernetPort.ethernetPortOne ? 'panel-network-one' : 'panel-network-two',
  });
  // The title marks a following port as a copy. It is also part of the label of the DHCP choice,
  // which tells the two ports apart for a screen reader.
  const title = follows ? `${name} (${formatMessage({ id: 'panel-network-copy' })})` : name;
  const modeLabel = formatMessage({ id: 'panel-network-mode' });
  // The same text explains the disabled apply button on hover. Without a repeated address it is
  // undefined, and the button has no title.
  const repeated = isRepeated ? formatMessage({ id: 'panel-network-err-tips' }) : undefined;

  /** Gives the handlers of an address field. Leaving it hands in what is in it, which may be the same. */
  const typing = (field: 'ip' | 'netmask' | 'gateway') => (address: string) => {
    if (address !== settings[field]) onType({ [field]: address });
  };
  return (
    <fieldset className="ethernet-port" data-port={settings.index} onKeyDown={applyByEnter}>
      <legend>{title}</legend>
      <div className="fenn-field-row" data-field="dhcp">
        <span className="fenn-field-label">{modeLabel}</span>
        <Radio.Group
          aria-label={`${title}${colon()}${modeLabel}`}
          disabled={isBusy || follows}
          value={settings.dhcp}
          options={[
            { value: DhcpMode.static, label: formatMessage({ id: 'device-info-network-static' }) },
            { value: DhcpMode.dynamic, label: formatMessage({ id: 'device-info-network-dynamic' }) },
          ]}
          onChange={({ target }) => props.onChooseDhcp(target.value as DhcpMode)}
        />
      </div>
      <NetworkAddressForm
        networkInfo={settings}
        errors={flaws}
        ipRepeatVerifyStatus={!isRepeated}
        disabled={isBusy || isOnDhcp || follows}
        showRequiredIcon={!isOnDhcp}
        onChangeIp={typing('ip')}
        onChangeMask={typing('netmask')}
        onChangeGateway={typing('gateway')}
      />
      {!follows && (
        <div className="port-actions">
          <KitButton
            type="primary"
            data-command="apply"
            disabled={isBusy || !isEdited || isRepeated}
            title={repeated}
            onClick={onApply}
          >
            {formatMessage({ id: 'common-action-apply' })}
          </KitButton>
          <KitButton data-command="reset" disabled={isBusy || isOnDhcp} onClick={onReset}>
            {formatMessage({ id: 'common-action-reset' })}
          </KitButton>
        </div>
      )}
    </fieldset>
  );
}

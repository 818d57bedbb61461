/*
 * Draws the addresses of a port from a list of field descriptions, one row for each that has a
 * change callback. The parent owns the values: they come in through `networkInfo`, and each edit
 * goes out through the callback of its row. Errors come from outside too, as message ids that
 * become text only while drawing. The form itself keeps just a ref to the IP row, so that the
 * parent can move the focus there.
 */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { AddressRow, type InputIpHandle } from '../../../kit/controls/ipInput';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { AddressFlaws } from './addressFlaws';
import './networkAddressForm.css';

/**
 * The texts may be unfinished while someone types, such as "10..0.1" with an empty second number.
 */
export interface NetworkAddresses {
  ip: string;
  netmask: string;
  gateway: string;
  dns?: string;
}

export interface NetworkAddressFormProps {
  networkInfo: NetworkAddresses;
  disabled?: boolean;
  onChangeIp(address: string): void;
  onChangeMask(mask: string): void;
  onChangeGateway(gateway: string): void;
  /** Called when the DNS server changes. Without this there is no field for it. */
  onChangeDns?(dns: string): void;
  /** Whether no other device has the address. */
  ipRepeatVerifyStatus?: boolean;
  /** What else is wrong with the addresses. */
  errors?: AddressFlaws;
  /** Whether the addresses are marked as required, as fixed ones are. */
  showRequiredIcon?: boolean;
  /**
   * The handle offers only `focus`, which goes to the IP address.
   */
  ref?: Ref<{ focus(): void }>;
}

/**
 * A field without `onChange` is left out, which is how the DNS row disappears.
 */
interface Field {
  id: string;
  labelId: MessageId;
  value: string | undefined;
  error?: MessageId;
  onChange?(address: string): void;
}

/** The fields for the addresses of a network port, one under the other. */
export function NetworkAddressForm(props: NetworkAddressFormProps) {
  const { networkInfo, disabled, ipRepeatVerifyStatus = true, errors, showRequiredIcon = false, ref } = props;
  const { onChangeIp, onChangeMask, onChangeGateway, onChangeDns } = props;
  const formatMessage = useFormatMessage();
  const first = useRef<InputIpHandle>(null);
  // The row is looked up when `focus` is called, not when the handle is made, so a row that is not
  // mounted is simply skipped.
  useImperativeHandle(ref, () => ({ focus: () => first.current?.tabFocus() }));

  const { ip, netmask, gateway, dns } = networkInfo;
  // An address that is taken hides any other flaw of the IP address. Leaving the status out counts
  // as free.
  const ipError = ipRepeatVerifyStatus ? errors?.ip : 'ip-no-repeat';
  // The order here is the order on the page. The ids also choose the ref, the address type and the
  // lowest first number below, so renaming one means changing those comparisons too.
  const fields: Field[] = [
    { id: 'inputIp', labelId: 'device-info-network-ip', value: ip, error: ipError, onChange: onChangeIp },
    {
      id: 'inputMask',
      labelId: 'device-info-network-mask',
      value: netmask,
      error: errors?.netmask,
      onChange: onChangeMask,
    },
    {
      id: 'inputGateway',
      labelId: 'device-info-network-gateway',
      value: gateway,
      error: errors?.gateway,
      onChange: onChangeGateway,
    },
    { id: 'inputDns', labelId: 'device-info-network-dns', value: dns, onChange: onChangeDns },
  ];
  return (
    <div className="network-address-form">
      {fields.map(({ id, labelId, value, error, onChange }) => {
        if (!onChange) return null;
        return (
          <AddressRow
            key={id}
            id={id}
            ref={id === 'inputIp' ? first : undefined}
            label={formatMessage({ id: labelId })}
            requiredText={showRequiredIcon ? formatMessage({ id: 'network-address-required' }) : undefined}
            error={error && formatMessage({ id: error })}
            ipType={id === 'inputMask' ? 'subnet' : id === 'inputGateway' ? 'gateway' : 'ip'}
            ipFirstMin={id === 'inputMask' ? 0 : 1}
            value={value}
            disabled={disabled}
            onChange={onChange}
          />
        );
      })}
    </div>
  );
}

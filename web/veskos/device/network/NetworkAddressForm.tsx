import { type Ref, useId, useImperativeHandle, useRef } from 'react';
import { InputIp, type InputIpHandle } from '../../../kit/controls/ipInput';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import './networkAddressForm.css';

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
  /** Without this there is no field for the DNS server. */
  onChangeDns?(dns: string): void;
  /** False when another device has the address. */
  ipRepeatVerifyStatus?: boolean;
  /** For fixed addresses, which have to be filled in. */
  showRequiredIcon?: boolean;
  ref?: Ref<{ focus(): void }>;
}

/** The addresses of a network port, one under the other. */
export function NetworkAddressForm(props: NetworkAddressFormProps) {
  const { networkInfo, disabled, ipRepeatVerifyStatus = true, showRequiredIcon = false, ref } = props;
  const { onChangeIp, onChangeMask, onChangeGateway, onChangeDns } = props;
  const formatMessage = useFormatMessage();
  const errorId = useId();
  const first = useRef<InputIpHandle>(null);
  useImperativeHandle(ref, () => ({ focus: () => first.current?.tabFocus() }));

  const fields: [id: string, labelId: MessageId, value: string | undefined, change?: (address: string) => void][] = [
    ['inputIp', 'device-info-network-ip', networkInfo.ip, onChangeIp],
    ['inputMask', 'device-info-network-mask', networkInfo.netmask, onChangeMask],
    ['inputGateway', 'device-info-network-gateway', networkInfo.gateway, onChangeGateway],
    ['inputDns', 'device-info-network-dns', networkInfo.dns, onChangeDns],
  ];
  return (
    <div className="network-address-form">
      {fields.map(([id, labelId, value, onChange]) => {
        if (!onChange) return null;
        const isTaken = id === 'inputIp' && !ipRepeatVerifyStatus;
        return (
          <div key={id} data-invalid={isTaken}>
            <label htmlFor={id}>
              {formatMessage({ id: labelId })}
              {showRequiredIcon && <abbr title={formatMessage({ id: 'network-address-required' })}>*</abbr>}
            </label>
            <InputIp
              id={id}
              ref={id === 'inputIp' ? first : undefined}
              ipType={id === 'inputMask' ? 'subnet' : id === 'inputGateway' ? 'gateway' : 'ip'}
              ipFirstMin={id === 'inputMask' ? 0 : 1}
              aria-label={formatMessage({ id: labelId })}
              aria-describedby={isTaken ? errorId : undefined}
              {...{ value, disabled, onChange }}
            />
            {isTaken && (
              <p id={errorId} role="alert">
                {formatMessage({ id: 'ip-no-repeat' })}
              </p>
            )}
          </div>
        );
      })}
    </div>
  );
}

import { useId } from 'react';
import { InputIp } from '../../../kit/controls/ipInput';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { PortRole } from '../../foundation/enums/ports';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type AddressField, LAST_PORT, type StreamEndpoint } from './streamAddresses';
import './streams.css';

interface SfpStreamFormProps {
  endpoint: StreamEndpoint;
  /** The addresses that were found wrong, until they are changed. */
  flaws: readonly AddressField[];
  disabled: boolean;
  onChange(change: Partial<StreamEndpoint>): void;
  onReset(): void;
}

const ADDRESSES: readonly { field: AddressField; labelId: MessageId; firstMin: number; isRequired?: boolean }[] = [
  { field: 'destIp', labelId: 'device-video-SFP-destinationIp', firstMin: 1, isRequired: true },
  { field: 'srcIp', labelId: 'device-video-SFP-sourceIP', firstMin: 0 },
];

/** Where one port of a stream gets its packets. */
export function SfpStreamForm({ endpoint, flaws, disabled, onChange, onReset }: SfpStreamFormProps) {
  const formatMessage = useFormatMessage();
  const id = useId();
  const title = formatMessage({
    id: endpoint.role === PortRole.main ? 'device-video-SFP-main-title' : 'device-video-SFP-backup-title',
  });
  const [portLabel, resetLabel] = [
    formatMessage({ id: 'device-video-SFP-port' }),
    formatMessage({ id: 'common-action-reset' }),
  ];
  const required = <abbr title={formatMessage({ id: 'network-address-required' })}>*</abbr>;
  return (
    <fieldset className="stream-form" data-role={PortRole[endpoint.role]}>
      <legend>{title}</legend>
      <IconButton
        icon="icon-icon_zhongzhi"
        size="small"
        label={`${resetLabel}${colon()}${title}`}
        disabled={disabled}
        onClick={onReset}
      />
      {ADDRESSES.map(({ field, labelId, firstMin, isRequired }) => {
        const isFlawed = flaws.includes(field);
        const label = formatMessage({ id: labelId });
        return (
          <div key={field} className="fenn-field-row" data-field={field} data-invalid={isFlawed}>
            <span className="fenn-field-label">
              {label}
              {isRequired && required}
            </span>
            <InputIp
              aria-label={`${title}${colon()}${label}`}
              aria-describedby={isFlawed ? `${id}${field}` : undefined}
              value={endpoint[field]}
              ipFirstMin={firstMin}
              disabled={disabled}
              onChange={(address) => {
                // Leaving the field settles what is in it, which may be the same.
                if (address !== endpoint[field]) onChange({ [field]: address });
              }}
            />
            {isFlawed && (
              <p id={`${id}${field}`} role="alert">
                {formatMessage({ id: 'device-info-network-errorMsg4' })}
              </p>
            )}
          </div>
        );
      })}
      <div className="fenn-field-row" data-field="port">
        <span className="fenn-field-label">
          {portLabel}
          {required}
        </span>
        <KitInputNumber
          aria-label={`${title}${colon()}${portLabel}`}
          value={endpoint.port}
          min={0}
          max={LAST_PORT}
          controls={false}
          disabled={disabled}
          onComplete={(port) => onChange({ port: Number(port) })}
        />
      </div>
    </fieldset>
  );
}

import { KitInputNumber } from '../../../kit/controls/numberInput';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';

interface RefreshRateInputProps {
  /** The frame rate in hertz, like all numbers here. */
  value: number;
  min: number;
  max: number;
  refreshList: readonly number[];
  isDisabled: boolean;
  onChange(rate: number): void;
}

const STEP = 0.01;

/** The input for a frame rate, which can be typed or chosen among the usual ones. */
export function RefreshRateInput({ value, min, max, refreshList, isDisabled, onChange }: RefreshRateInputProps) {
  const formatMessage = useFormatMessage();
  const label = formatMessage({ id: 'device-attribute-hz' });
  const offered = refreshList.filter((rate) => rate >= min && rate <= max);
  const change = (rate: number) => {
    if (rate !== value) onChange(rate);
  };
  return (
    <div className="fenn-field-row" data-field="frame">
      <span className="fenn-field-label">{label}</span>
      <span className="refresh-rate-input">
        <KitInputNumber
          value={value}
          min={min}
          max={max}
          aria-label={label}
          step={STEP}
          precision={2}
          suffix="Hz"
          controls={false}
          disabled={isDisabled}
          onComplete={(rate) => change(Number(rate))}
        />
        <PopupMenu
          placement="bottomRight"
          selectedKeys={[String(value)]}
          items={offered.map((rate) => ({
            key: String(rate),
            label: `${rate.toFixed(2)} Hz`,
            onClick: () => change(rate),
          }))}
        >
          <IconButton
            icon="icon-arrow-down-s-fill"
            size="small"
            label={formatMessage({ id: 'stream-usual-rates' })}
            disabled={isDisabled || offered.length === 0}
          />
        </PopupMenu>
      </span>
    </div>
  );
}

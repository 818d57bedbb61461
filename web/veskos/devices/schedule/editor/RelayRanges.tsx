import { Select } from 'antd';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { toast } from '../../../../kit/toast/toast';
import { RelayChannelAction } from '../../../foundation/enums/schedule';
import type { RelayRange } from '../../../foundation/types/schedule';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { SMALLEST_RANGE } from '../planRules';

interface RelayRangesProps {
  unit: '℃' | '%';
  limits: { MIN: number; MAX: number };
  ranges: readonly RelayRange[];
  onChange(ranges: readonly RelayRange[]): void;
}

const ACTIONS = [
  [RelayChannelAction.on, 'action-close'],
  [RelayChannelAction.off, 'action-open'],
  [RelayChannelAction.keep, 'action-keep'],
] as const;

/** The table that says what a relay does at which temperature or humidity. */
export function RelayRanges({ unit, limits, ranges, onChange }: RelayRangesProps) {
  const formatMessage = useFormatMessage();
  const isHumidity = unit === '%';
  const minLabel = formatMessage({ id: isHumidity ? 'plan-strategy-lower-limit' : 'min-temperature-value' });
  const maxLabel = formatMessage({ id: isHumidity ? 'plan-strategy-upper-limit' : 'max-temperature-value' });

  function add(): void {
    const min = Math.max(limits.MIN, ...ranges.map(({ max }) => max));
    if (min + SMALLEST_RANGE > limits.MAX) {
      toast.warning(
        formatMessage({
          id: isHumidity ? 'humidity-strategy-max-limit-reached' : 'temperature-strategy-max-limit-reached',
        }),
      );
    } else onChange([...ranges, { min, max: min + SMALLEST_RANGE, action: RelayChannelAction.off }]);
  }

  return (
    <div className="plan-list">
      {ranges.map((range, at) => {
        const change = (part: Partial<RelayRange>) => onChange(ranges.with(at, { ...range, ...part }));
        return (
          <fieldset key={at} className="relay-range">
            <legend>{formatMessage({ id: 'temperature-range' }, { index: at + 1 })}</legend>
            <KitInputNumber
              aria-label={minLabel}
              title={minLabel}
              min={limits.MIN}
              max={limits.MAX}
              precision={0}
              suffix={unit}
              value={range.min}
              onComplete={(min) => change({ min: Number(min) })}
            />
            <KitInputNumber
              aria-label={maxLabel}
              title={maxLabel}
              min={limits.MIN}
              max={limits.MAX}
              precision={0}
              suffix={unit}
              value={range.max}
              onComplete={(max) => change({ max: Number(max) })}
            />
            <Select
              aria-label={formatMessage({ id: 'action-execute' })}
              value={range.action}
              options={ACTIONS.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
              onChange={(action) => change({ action })}
            />
            {ranges.length > 1 && (
              <KitButton size="small" onClick={() => onChange(ranges.toSpliced(at, 1))}>
                {formatMessage({ id: 'common-delete' })}
              </KitButton>
            )}
          </fieldset>
        );
      })}
      <KitButton size="small" onClick={add}>
        {formatMessage({ id: 'common-add' })}
      </KitButton>
    </div>
  );
}

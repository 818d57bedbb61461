import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { SwitchEffectType } from '../../foundation/enums/presets';
import type { SwitchEffect } from '../../foundation/types/preset';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EFFECT_STEP_MS, MAX_EFFECT_TIME_MS, MIN_EFFECT_TIME_MS } from '../../worker/commands/settingKeys';

const MS_PER_SECOND = 1000;

interface SwitchEffectFieldsProps {
  effect: SwitchEffect;
  /** Which of the two values differ between the devices. */
  isMixed?: { type: boolean; time: boolean };
  /** Why the effect cannot be chosen. */
  effectObstacle?: string;
  timeObstacle?: string;
  onChange(change: Partial<SwitchEffect>): void;
}

/** An effect and its time. */
export function SwitchEffectFields(props: SwitchEffectFieldsProps) {
  const { effect, isMixed, effectObstacle, timeObstacle, onChange } = props;
  const formatMessage = useFormatMessage();
  const effectLabel = formatMessage({ id: 'preset-switch' });
  const timeLabel = formatMessage({ id: 'preset-switch-time' });

  return (
    <>
      <SelectWithSuffix
        aria-label={effectLabel}
        title={effectObstacle ?? effectLabel}
        disabled={effectObstacle !== undefined}
        value={effect.type}
        mixed={isMixed?.type}
        options={[
          { value: SwitchEffectType.FADE, label: formatMessage({ id: 'effect-fade-in-out' }) },
          { value: SwitchEffectType.CUT, label: formatMessage({ id: 'dorazi-img-switch-effect-cut' }) },
        ]}
        onChange={(chosen) => onChange({ type: chosen })}
      />
      <KitInputNumber
        aria-label={timeLabel}
        title={timeObstacle ?? timeLabel}
        disabled={timeObstacle !== undefined}
        style={{ width: '100%' }}
        value={effect.time / MS_PER_SECOND}
        mixed={isMixed?.time}
        min={MIN_EFFECT_TIME_MS / MS_PER_SECOND}
        max={MAX_EFFECT_TIME_MS / MS_PER_SECOND}
        step={EFFECT_STEP_MS / MS_PER_SECOND}
        precision={1}
        suffix={formatMessage({ id: 'switch-effect-time-unit' })}
        onComplete={(seconds) => onChange({ time: Math.round(seconds * MS_PER_SECOND) })}
      />
    </>
  );
}

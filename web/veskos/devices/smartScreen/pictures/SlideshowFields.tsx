import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { useDrawing } from '../../../../kit/form/useDrawing';
import { useHand } from '../../../../kit/form/useHand';
import { SlideEffect } from '../../../foundation/enums/consoleSettings';
import type { PicturePolling } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { DEFAULT_SETTING, durationSetting, effectSetting, readKnown } from './slideshow';

const EFFECTS = [
  [SlideEffect.cut, 'dorazi-img-switch-effect-cut'],
  [SlideEffect.fade, 'dorazi-img-switch-effect-fade'],
  [SlideEffect.pushFromRight, 'dorazi-img-switch-effect-right'],
] as const;

/**
 * The fields that say how the pictures follow each other, and how long each stays. What the service has not told yet is
 * left open, with the usual value as a hint: shown as chosen, that value could not be chosen.
 */
export function SlideshowFields({ polling }: { polling: PicturePolling }) {
  const formatMessage = useFormatMessage();
  const duration = useHand(durationSetting, [polling]);
  const [drawing, drawAnew] = useDrawing();
  const { switchEffect, switchSpeed } = readKnown(polling);
  const usualEffectId = EFFECTS.find(([effect]) => effect === DEFAULT_SETTING.switchEffect)?.[1];
  return (
    <fieldset className="slideshow-fields">
      <legend>{formatMessage({ id: 'dorazi-img-polling-setting' })}</legend>
      <span>{formatMessage({ id: 'dorazi-img-switch-effect' })}</span>
      <SelectWithSuffix
        aria-label={formatMessage({ id: 'dorazi-img-switch-effect' })}
        value={switchEffect}
        placeholder={usualEffectId && formatMessage({ id: usualEffectId })}
        options={EFFECTS.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
        onChange={(next) => void effectSetting.set([polling], () => next)}
      />
      <span>{formatMessage({ id: 'dorazi-img-switch-speed' })}</span>
      <KitInputNumber
        key={drawing}
        aria-label={formatMessage({ id: 'dorazi-img-switch-speed' })}
        min={1}
        max={3600}
        suffix={formatMessage({ id: 'switch-effect-time-unit' })}
        value={switchSpeed ?? ''}
        allowClear={switchSpeed === undefined}
        placeholder={String(DEFAULT_SETTING.switchSpeed)}
        onComplete={(next) => {
          if (next === switchSpeed) return;
          if (!duration.move(() => next)) drawAnew();
          duration.release(true);
        }}
      />
    </fieldset>
  );
}

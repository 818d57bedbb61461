/*
 * Offers the levels 1 to 5 on a slider and words the current one beside it. The component keeps no
 * state of its own: the level comes in through the props, and a change goes out through `onChange`
 * for the parent to pass back in.
 */
import type { CalibrationSensitivity } from '../../veskos/foundation/enums/deskConfig';
import { useKitMessage } from '../config/useKitMessage';
import { SliderWithTitle } from '../controls/sliders';

const LABELS: Record<CalibrationSensitivity, string> = {
  1: 'common-check-sens-min',
  2: 'common-check-sens-low',
  3: 'common-check-sens-medium',
  4: 'common-check-sens-high',
  5: 'common-check-sens-max',
};
const LEVELS = { min: 1, max: 5, step: 1 };

interface SensitivitySliderProps {
  /** The name of the lever. */
  title: string;
  level: CalibrationSensitivity;
  disabled: boolean;
  onChange(level: CalibrationSensitivity): void;
}

/** Sets how small a movement of the lever counts. */
export function SensitivitySlider({ title, level, disabled, onChange }: SensitivitySliderProps) {
  const message = useKitMessage();
  // A level that has no entry in `LABELS` is worded like level 5.
  return (
    <SliderWithTitle
      {...LEVELS}
      title={title}
      value={level}
      disabled={disabled}
      scale
      supportInputChange={false}
      labelAfter={message(LABELS[level] ?? LABELS[5])}
      onChange={(value) => onChange(value as CalibrationSensitivity)}
    />
  );
}

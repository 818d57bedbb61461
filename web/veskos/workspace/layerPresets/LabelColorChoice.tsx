import { toHex } from '../../../kit/controls/colorPicker';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { LabelColor } from '../../layers/presets/layerPresetStore';

export const toCssColor = ({ R, G, B }: LabelColor) => toHex({ r: R, g: G, b: B, a: 1 });

interface LabelColorChoiceProps {
  /** The colours that the device offers. */
  options: readonly LabelColor[];
  value: LabelColor;
  onChange(color: LabelColor): void;
}

export function LabelColorChoice({ options, value, onChange }: LabelColorChoiceProps) {
  const label = useFormatMessage()({ id: 'layer-preset-color' });
  const chosen = toCssColor(value);
  return (
    <div className="label-colors" role="toolbar" aria-label={label}>
      {options.map((color) => {
        const hex = toCssColor(color);
        return (
          <button
            key={hex}
            type="button"
            style={{ background: hex }}
            title={`${label} ${hex}`}
            aria-label={hex}
            aria-pressed={hex === chosen}
            onClick={() => onChange(color)}
          />
        );
      })}
    </div>
  );
}

import { useState } from 'react';
import { type OpaqueColor, OpaqueColorPicker, readColor, toHex } from '../../../kit/controls/colorPicker';
import { KitInput } from '../../../kit/controls/textInputs';
import './smallParts.css';

interface HexColorFieldProps {
  /** The colour. Without one the field is empty. */
  value?: OpaqueColor;
  onChange(value: OpaqueColor): void;
  disabled?: boolean;
}

/** A field for a colour without transparency, which is typed as "#RRGGBB", chosen, or picked from the screen. */
export function HexColorField({ value, onChange, disabled }: HexColorFieldProps) {
  const [typed, setTyped] = useState<string>();
  if (!value) return null;
  const hex = toHex({ r: value.R, g: value.G, b: value.B, a: 1 });

  function take(text: string): void {
    const color = readColor(text);
    if (!color || toHex({ ...color, a: 1 }) === hex) return;
    onChange({ R: color.r, G: color.g, B: color.b });
  }

  /** Takes the typed colour. If the text is not a colour, the field shows the present one again. */
  function commit(): void {
    if (typed !== undefined) take(typed);
    setTyped(undefined);
  }

  return (
    <span className="hex-color-field">
      <KitInput
        size="small"
        maxLength={hex.length}
        spellCheck={false}
        aria-label="HEX"
        disabled={disabled}
        value={typed ?? hex}
        onChange={({ target }) => setTyped(target.value)}
        onBlur={commit}
        onPressEnter={commit}
      />
      <OpaqueColorPicker
        size="small"
        disabled={disabled}
        value={value}
        onChange={onChange}
        getPopupContainer={(trigger) => trigger.parentElement ?? document.body}
      />
    </span>
  );
}

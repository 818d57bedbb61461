import { type OpaqueColor, OpaqueColorPicker, readColor, toHex } from '../../../kit/controls/colorPicker';
import { KitInput } from '../../../kit/controls/textInputs';
import { useUnsentNotice } from '../../../kit/controls/useUnsentNotice';
import { useLatestState } from './useLatestState';
import './smallParts.css';

interface HexColorFieldProps {
  /** The colour. Without one the field is empty. */
  value?: OpaqueColor;
  onChange(value: OpaqueColor): void;
  disabled?: boolean;
}

/** A field for a colour without transparency, which is typed as "#RRGGBB", chosen, or picked from the screen. */
export function HexColorField({ value, onChange, disabled }: HexColorFieldProps) {
  const [typed, setTyped, getTyped] = useLatestState<string | undefined>(undefined);
  useUnsentNotice(getTyped);
  if (!value) return null;
  const hex = toHex({ r: value.R, g: value.G, b: value.B, a: 1 });

  function take(text: string): void {
    const color = readColor(text);
    if (!color || toHex({ ...color, a: 1 }) === hex) return;
    onChange({ R: color.r, G: color.g, B: color.b });
  }

  /** Takes the typed colour. If the text is not a colour, the field shows the present one again. */
  function commit(): void {
    if (disabled) return;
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
        // What is being typed when a take begins stays, and is taken when the field is left after it.
        disabled={disabled && typed === undefined}
        readOnly={disabled}
        value={typed ?? hex}
        onChange={({ target }) => setTyped(target.value)}
        onBlur={commit}
        onPressEnter={commit}
        onKeyDown={({ key }) => key === 'Escape' && setTyped(undefined)}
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

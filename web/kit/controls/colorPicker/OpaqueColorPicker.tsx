import { KitComponentConfigProvider } from '../../config/providers/KitComponentConfigProvider';
import type { RgbaValue } from './colorValue';
import { KitColorPicker, type KitColorPickerProps } from './KitColorPicker';

export type OpaqueColor = Omit<RgbaValue, 'A'>;

interface OpaqueColorPickerProps
  extends Pick<
    KitColorPickerProps,
    'size' | 'disabled' | 'isMix' | 'isOfBackground' | 'getPopupContainer' | 'aria-label' | 'children'
  > {
  /** The colour, or nothing when none is set. */
  value: OpaqueColor | undefined;
  onChange(value: OpaqueColor): void;
  onChangeComplete?(): void;
}

/** The browser's eye dropper, which takes a colour from anywhere on the screen. Only some browsers have it. */
interface EyeDropperWindow {
  EyeDropper?: new () => { open(): Promise<{ sRGBHex: string }> };
}

/** Picks a colour that is never transparent, from the pop-over or from anywhere on the screen. */
export function OpaqueColorPicker({ onChange, ...props }: OpaqueColorPickerProps) {
  const { EyeDropper } = window as EyeDropperWindow;
  return (
    <KitComponentConfigProvider transparentHidden>
      <KitColorPicker
        {...props}
        disableAlpha
        onChange={({ R, G, B }) => onChange({ R, G, B })}
        hasEyeDropper={EyeDropper !== undefined}
        // Escape ends the picking without a colour.
        onOpenColorPicker={(onPicked) => {
          if (EyeDropper)
            new EyeDropper().open().then(
              ({ sRGBHex }) => onPicked(sRGBHex),
              () => {},
            );
        }}
      />
    </KitComponentConfigProvider>
  );
}

import { ColorPicker, type ColorPickerProps, type GetProp } from 'antd';
import { type CSSProperties, type ReactNode, useCallback, useRef, useState } from 'react';
import { type KitSize, useKitSize } from '../../config/componentConfig';
import { useKitMessage } from '../../config/useKitMessage';
import { colon } from '../../locale/colon';
import { KitButton } from '../buttonAndCollapse';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { ColorPanel } from './ColorPanel';
import { type GivenColor, readColor, toHex } from './colorValue';
import { type PickedColorProps, usePickedColor } from './usePickedColor';
import './colorPicker.css';

interface PickerLookProps extends TesterIdProps, Pick<ColorPickerProps, 'placement' | 'trigger' | 'getPopupContainer'> {
  disableAlpha?: boolean;
  disabled?: boolean;
  size?: KitSize;
  pickerStyle?: CSSProperties;
  /** What opens the pop-over, in place of the indicator. */
  children?: ReactNode;
  /** Whether the picker stands for several objects whose colours differ. */
  isMix?: boolean;
  isShowDropper?: boolean;
  hasEyeDropper?: boolean;
  /** The icon of the eye-dropper button. */
  iconType?: ReactNode;
  clickType?: string | number;
  /** Opens an eye dropper of the owner, which hands the colour to `onPicked` once the operator has pointed at one. */
  onOpenColorPicker?: (onPicked: (color: GivenColor) => void, clickType?: string | number) => void;
  'aria-label'?: string;
}

export type KitColorPickerProps = PickedColorProps & PickerLookProps;

type FrameworkColor = Parameters<GetProp<ColorPickerProps, 'onChangeComplete'>>[0];

export function KitColorPicker(props: KitColorPickerProps) {
  const { disabled = false, disableAlpha = false, isMix, trigger = 'click' } = props;
  const size = useKitSize(props.size);
  const message = useKitMessage();
  const picked = usePickedColor(props);
  const wrapRef = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  if (isOpen && disabled) setOpen(false);
  // The colour as the full picker has reported it. It gets this back, because grey alone would reset its hue slider.
  const [dragged, setDragged] = useState<FrameworkColor>();

  // The pop-over takes the focus. It lies at the end of the document, where the Tab key would not find it.
  const focusPanel = useCallback(
    (panel: HTMLElement | null) => {
      if (isOpen && trigger === 'click') requestAnimationFrame(() => panel?.focus({ preventScroll: true }));
    },
    [isOpen, trigger],
  );

  function close() {
    setOpen(false);
    wrapRef.current?.querySelector('button')?.focus();
  }

  function takeDropped(given: GivenColor) {
    const color = readColor(given);
    if (!color) return;
    picked.change(color);
    picked.complete(color);
  }

  const hex = toHex(picked.color);
  const isLarge = size !== 'small';
  const isEmpty = picked.color.a === 0;
  const colorName = isEmpty ? message('color.picker.noFill') : hex;
  const shownName = isMix ? message('input-number-mix-text') : colorName;
  // The full picker starts from an opaque colour. From no fill, every colour in it would be invisible.
  const inFullPicker = disableAlpha || isEmpty ? toHex({ ...picked.color, a: 1 }) : hex;

  return (
    <div
      ref={wrapRef}
      className={joinClasses('picker-wrap', disabled && 'picker-disabled', size !== 'middle' && `picker-${size}`)}
      data-tester-id={props['data-tester-id']}
    >
      <ColorPicker
        value={dragged && toHex(dragged.toRgb()) === hex ? dragged : inFullPicker}
        open={isOpen}
        disabled={disabled}
        disabledAlpha={disableAlpha}
        trigger={trigger}
        arrow={false}
        placement={props.placement}
        getPopupContainer={props.getPopupContainer}
        rootClassName={joinClasses('picker-wrap-content', isLarge && 'picker-wrap-content-large')}
        panelRender={(_, { components: { Picker } }) => (
          <ColorPanel ref={focusPanel} picked={picked} isLarge={isLarge} fullPicker={<Picker />} onEscape={close} />
        )}
        onOpenChange={setOpen}
        onChange={(color) => {
          setDragged(color);
          picked.change(color.toRgb());
        }}
        onChangeComplete={(color) => picked.complete(color.toRgb())}
      >
        {props.children ?? (
          <button
            type="button"
            id={props.id}
            className="color-indicator"
            style={props.pickerStyle}
            disabled={disabled}
            title={shownName}
            aria-label={`${props['aria-label'] ?? message('control.color')}${colon()}${shownName}`}
            aria-haspopup="dialog"
            aria-expanded={isOpen}
          >
            <span
              className={joinClasses(
                'color-content',
                isMix ? 'fenn-color-mixed' : 'fenn-color-chip',
                !isMix && isEmpty && 'color-indicator-transparent',
              )}
              style={{ '--color': hex } as CSSProperties}
            />
            {props.isShowDropper && <KitIcon type="icon-a-3d-editor" className="color-dropper" />}
          </button>
        )}
      </ColorPicker>
      {props.hasEyeDropper && (
        <KitButton
          className="color-picker-icon"
          size={size}
          disabled={disabled}
          icon={props.iconType ?? <KitIcon type="icon-a-3d-editor" />}
          title={message('control.eyeDropper')}
          aria-label={message('control.eyeDropper')}
          onClick={() => props.onOpenColorPicker?.(takeDropped, props.clickType)}
        />
      )}
    </div>
  );
}

import { type CSSProperties, memo, type ReactNode, type Ref } from 'react';
import type { Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { isKitIconName, KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { BLACK, isDarkColor, WHITE } from '../../../kit/theme/tokens/colorMath';
import { getServicePictureUrl } from '../../foundation/config/serviceAddress';
import { KeyLight } from '../../foundation/enums/deskKeys';
import type { MessageId } from '../../foundation/messages/lookup';
import type { KeyButton, KeyStyle } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CONSOLE_CONSTANTS } from '../constants';

const HEX_COLOUR = /^#[0-9a-f]{6}$/i;

/** The words by which a lit key tells its state beside its colour. */
const MARKS: Partial<Record<KeyLight, { textId: MessageId; content?: ReactNode }>> = {
  [KeyLight.active]: { textId: 'desk-light-active', content: <KitIcon type="icon-check-line" /> },
  [KeyLight.warning]: { textId: 'desk-light-warning', content: <KitIcon type="icon-Warning1" /> },
  [KeyLight.preview]: { textId: 'mvr-cell-pvw' },
  [KeyLight.programme]: { textId: 'mvr-cell-pgm' },
};

/** Gives a length of the panel, which the panel draws in the size that its place allows. */
export const onPanel = (px: number) => `calc(var(--panel-px) * ${px})`;

interface DeskKeyProps {
  button: KeyButton;
  /** Whether the key takes the item that is held over it. */
  isWelcoming?: boolean;
  /** Whether the key's settings are shown, as in an editor. */
  isSelected?: boolean;
  ref?: Ref<Element | null>;
}

/** A key of the desk, or the title bar of an area. `followKeyPresses` tells when it is pressed. */
export const DeskKey = memo(function DeskKey({ button, isWelcoming, isSelected, ref }: DeskKeyProps) {
  const formatMessage = useFormatMessage();
  const { key, x, y, width, height, text, title, icon, isBar, isMixText, styles = {}, state, linkInfo } = button;
  const size = {
    width: Number.parseFloat(width ?? '') || CONSOLE_CONSTANTS.KEY_SIZE,
    height: Number.parseFloat(height ?? '') || (isBar ? CONSOLE_CONSTANTS.BAR_HEIGHT : CONSOLE_CONSTANTS.KEY_SIZE),
  };
  const place = { left: onPanel(x), top: onPanel(y), width: onPanel(size.width), height: onPanel(size.height) };
  if (isBar) {
    const isAboveKeys = y < 0;
    return (
      <div className={joinClasses('desk-bar', button.isMixBar && 'joined')} data-above={isAboveKeys} style={place}>
        {/* Two areas share a strip, so each title points to its keys. */}
        {!button.isMixBar && <KitIcon type={isAboveKeys ? 'icon-arrow-down-s-line' : 'icon-arrow-up-s-line'} />}
        <span className="ellipsis">{text}</span>
      </div>
    );
  }

  const mark = MARKS[state];
  const markText = mark && formatMessage({ id: mark.textId });
  // A key of the small console that has no function yet shows what is printed on it.
  const ownText = text || (title ? '' : button.buttonText);
  const names = [...new Set([title ?? '', ownText ?? ''])].filter(Boolean);
  const hasIcon = icon && isKitIconName(icon) && (isMixText || !title);
  const texts = !hasIcon || isMixText ? names.map(keepAmountsWhole) : [];
  const room = { width: size.width - EDGE_WIDTH, height: size.height - EDGE_HEIGHT - (mark ? LIGHT_HEIGHT : 0) };
  return (
    <button
      ref={ref as Ref<HTMLButtonElement>}
      type="button"
      className="desk-key"
      style={{ ...place, ...toKeyLook(styles, () => fitTextSize(texts, room, hasIcon ? ICON_LINES : 0)) }}
      data-key={key}
      data-light={KeyLight[state]}
      data-welcome={isWelcoming}
      aria-pressed={isSelected}
      data-shape={button.bgShape}
      aria-disabled={button.disabled}
      title={names.join('\n')}
      aria-label={[...names, markText].filter(Boolean).join(', ') || formatMessage({ id: 'desk-key-free' })}
    >
      {hasIcon && <KitIcon type={icon} />}
      {texts.map((one) => (
        <span key={one}>{one}</span>
      ))}
      {mark && (
        <small className="light" aria-hidden>
          {mark.content ?? markText}
        </small>
      )}
      {linkInfo?.isLink && <KitIcon type="settings-link" className="link" />}
    </button>
  );
}, isEqual);

/** Lets a line end before an amount such as "-0.1s", but not within it. */
const keepAmountsWhole = (text: string) =>
  text.replace(/[-+](?=\d)/g, (sign) => `\u200b${sign === '-' ? '\u2212' : sign}`);

/** Finds the parts between which a line can end, each with the spaces after it. */
const PARTS = /(?:[\u0021-\u052f]+|\S)\s*/gu;
const [LARGEST_SIZE, PLAIN_SIZE, SMALLEST_WHOLE_SIZE, SMALLEST_SIZE] = [15, 12, 10, 8];
const MOST_LINES = 3;
const LINE_HEIGHT = 1.2;
/** The room that an icon takes above the text, in lines. */
const ICON_LINES = 1.4;
/** What the edge of a key takes of its width and height, and the light at its foot. */
const [EDGE_WIDTH, EDGE_HEIGHT, LIGHT_HEIGHT] = [6, 10, 14];

/** The widths of texts in letters of size 1. Measuring is slow, and a desk has the same words all the time. */
const widths = new Map<string, number>(); // @owner page
let measuring: CanvasRenderingContext2D | null | undefined; // @owner page

function measure(text: string): number {
  const known = widths.get(text);
  if (known !== undefined) return known;
  if (measuring === undefined) {
    measuring = document.createElement('canvas').getContext('2d');
    if (measuring) measuring.font = `100px ${getComputedStyle(document.body).fontFamily}`;
  }
  const width = measuring ? measuring.measureText(text).width / 100 : 0.6 * text.length;
  widths.set(text, width);
  return width;
}

/**
 * Gives the largest size of letters in which texts fit on their key, each on lines of its own. A word that would have to
 * be too small for that is broken.
 */
function fitTextSize(texts: readonly string[], room: Size, iconLines: number): number {
  if (texts.length === 0) return PLAIN_SIZE;
  const parts = texts.map((text) => text.match(PARTS) ?? []);
  const fits = (size: number, mayBreak: boolean) => {
    const lines = parts.reduce((sum, text) => sum + countLines(text, room.width / size, mayBreak), 0);
    return lines <= MOST_LINES && (lines + iconLines) * LINE_HEIGHT * size <= room.height;
  };
  for (let size = LARGEST_SIZE; size >= SMALLEST_WHOLE_SIZE; size -= 0.5) if (fits(size, false)) return size;
  for (let size = PLAIN_SIZE; size > SMALLEST_SIZE; size -= 0.5) if (fits(size, true)) return size;
  return SMALLEST_SIZE;
}

/** Counts the lines that a text takes. There is no number for a word that is too long and must not be broken. */
function countLines(parts: readonly string[], lineWidth: number, mayBreak: boolean): number {
  let lines = 0;
  let end = Number.POSITIVE_INFINITY;
  for (const part of parts) {
    const width = measure(part.trimEnd());
    if (end + width > lineWidth) {
      const ownLines = Math.max(1, Math.ceil(width / lineWidth));
      if (ownLines > 1 && !mayBreak) return Number.POSITIVE_INFINITY;
      lines += ownLines;
      end = -(ownLines - 1) * lineWidth;
    }
    end += measure(part);
  }
  return lines;
}

const READABLE_ON_PICTURES = `0 0 0.2em ${BLACK}, 0 0 0.4em ${BLACK}`;

/** Gives the look that the operator has set. The rest comes from the skin. */
function toKeyLook(style: KeyStyle, fitSize: () => number): CSSProperties {
  const { backgroundColor = '', backgroundImage, fontSize, lineHeight, textAlign, verticalAlgin } = style;
  const sizePx = Number.parseFloat(String(fontSize ?? ''));
  const hasColour = HEX_COLOUR.test(backgroundColor);
  const look: CSSProperties & Record<`--${string}`, string | undefined> = {
    '--key-surface': hasColour ? backgroundColor : undefined,
    '--key-text': hasColour && !isDarkColor(backgroundColor) ? BLACK : hasColour || backgroundImage ? WHITE : undefined,
    textShadow: backgroundImage ? READABLE_ON_PICTURES : undefined,
    backgroundImage: backgroundImage ? `url("${getServicePictureUrl(backgroundImage)}")` : undefined,
    fontSize: onPanel(sizePx || fitSize()),
    lineHeight: lineHeight ? onPanel(Number.parseFloat(String(lineHeight))) : undefined,
    fontFamily: style.fontFamily,
    fontWeight: style.fontWeight,
    fontStyle: style.fontStyle,
    textDecoration: style.textDecoration,
    textAlign: textAlign as CSSProperties['textAlign'],
    justifyContent: verticalAlgin && { top: 'start', bottom: 'end' }[verticalAlgin],
  };
  return look;
}

import { type CSSProperties, memo, type ReactNode, type Ref } from 'react';
import { isEqual } from '../../../common/isEqual';
import { isKitIconName, KitIcon } from '../../../kit/controls/iconFont';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { BLACK, isDarkColor, WHITE } from '../../../kit/theme/tokens/colorMath';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { KeyLight } from '../../foundation/enums/deskKeys';
import type { MessageId } from '../../foundation/messages/lookup';
import type { KeyButton, KeyStyle } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CONSOLE_CONSTANTS } from '../constants';
import { useKeyPictureUrl } from '../keys/keyPictures';

const HEX_COLOUR = /^#[0-9a-f]{6}$/i;

/** The words by which a lit key tells its state beside its colour. */
const MARKS: Partial<Record<KeyLight, { textId: MessageId; content?: ReactNode }>> = {
  [KeyLight.active]: { textId: 'desk-light-active', content: <KitIcon type="icon-check-line" /> },
  [KeyLight.warning]: { textId: 'desk-light-warning', content: <KitIcon type="icon-Warning1" /> },
  [KeyLight.preview]: { textId: 'mvr-cell-pvw' },
  [KeyLight.programme]: { textId: 'mvr-cell-pgm' },
};

/** The keys that switch what is on air. They look as on the operating page, so that the hand finds them at once. */
const SWITCHES: Partial<Record<ConsoleKeyCode, string>> = {
  [ConsoleKeyCode.cut]: 'cut',
  [ConsoleKeyCode.take]: 'take',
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
  const pictureUrl = useKeyPictureUrl(styles.backgroundImage);
  const place = {
    left: onPanel(x),
    top: onPanel(y),
    width: onPanel(Number.parseFloat(width ?? '') || CONSOLE_CONSTANTS.KEY_SIZE),
    height: onPanel(
      Number.parseFloat(height ?? '') || (isBar ? CONSOLE_CONSTANTS.BAR_HEIGHT : CONSOLE_CONSTANTS.KEY_SIZE),
    ),
  };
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
  const hasText = !hasIcon || isMixText;
  return (
    <button
      ref={ref as Ref<HTMLButtonElement>}
      type="button"
      className="desk-key"
      style={{
        ...place,
        ...toKeyLook(styles, pictureUrl, width || !hasText ? '' : keepAmountsWhole(names.join(' ')), Boolean(mark)),
      }}
      data-key={key}
      data-light={KeyLight[state]}
      data-function={button.keyMode && SWITCHES[button.keyMode]}
      data-welcome={isWelcoming}
      aria-pressed={isSelected}
      data-shape={button.bgShape}
      aria-disabled={button.disabled}
      title={names.join('\n')}
      aria-label={[...names, markText].filter(Boolean).join(', ') || formatMessage({ id: 'desk-key-free' })}
    >
      {hasIcon && <KitIcon type={icon} />}
      {hasText && names.map((name) => <span key={name}>{keepAmountsWhole(name)}</span>)}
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

/** Finds words whose script does not let them be broken between any two letters. */
const WHOLE_WORDS = /[\u0021-\u052f]+/g;
const TEXT_SIZE = 12;
const SMALLEST_SIZE = 8;
/** The room for text on a key, in letters of size 1. */
const LETTERS_ROOM = 83;

const MOST_LINES = 3;
/** The room for lines above the light of a key, in letters of size 1. */
const LINES_ROOM_WHEN_LIT = 30;

/**
 * Gives the size of the letters. A word that is too long for the key, or words for too many lines, are written smaller,
 * as far as they can be read.
 */
function fitTextSize(text: string, isLit: boolean): number {
  const lengths = (text.match(WHOLE_WORDS) ?? []).map((word) => word.length);
  let size = Math.min(TEXT_SIZE, LETTERS_ROOM / Math.max(1, ...lengths));
  const isTooHigh = (lines: number) => lines > MOST_LINES || (isLit && lines * size > LINES_ROOM_WHEN_LIT);
  while (size > SMALLEST_SIZE && isTooHigh(countLines(lengths, LETTERS_ROOM / size))) size -= 0.5;
  return Math.max(SMALLEST_SIZE, size);
}

/** Counts the lines that words of these lengths take, with a space between two on one line. */
function countLines(lengths: readonly number[], lineLength: number): number {
  let lines = 0;
  let end = Number.POSITIVE_INFINITY;
  for (const length of lengths) {
    end += 1 + length;
    if (end <= lineLength) continue;
    lines++;
    end = length;
  }
  return lines;
}

const READABLE_ON_PICTURES = `0 0 0.2em ${BLACK}, 0 0 0.4em ${BLACK}`;

/** Gives the look that the operator has set. The rest comes from the skin. */
function toKeyLook(style: KeyStyle, pictureUrl: string | undefined, text: string, isLit: boolean): CSSProperties {
  const { backgroundColor = '', fontSize, lineHeight, textAlign, verticalAlgin } = style;
  const sizePx = Number.parseFloat(String(fontSize ?? ''));
  const hasColour = HEX_COLOUR.test(backgroundColor);
  const look: CSSProperties & Record<`--${string}`, string | undefined> = {
    '--key-surface': hasColour ? backgroundColor : undefined,
    '--key-text': hasColour && !isDarkColor(backgroundColor) ? BLACK : hasColour || pictureUrl ? WHITE : undefined,
    textShadow: pictureUrl ? READABLE_ON_PICTURES : undefined,
    backgroundImage: pictureUrl && `url("${pictureUrl}")`,
    '--letters': onPanel(fitTextSize(text, isLit)),
    fontSize: sizePx ? onPanel(sizePx) : undefined,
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

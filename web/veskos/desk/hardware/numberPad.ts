import { KEYPAD_EDIT_EVENT, KEYPAD_ENTER_EVENT, type KeypadEdit } from '../../../kit/controls/keypadEvents';
import { NumPadKeyCode as Key } from '../../foundation/enums/commands';

/** The fields that take a text from the desk: elements with this tag, of one of these types. */
export const TEXT_ENTRY_KINDS = { tag: 'INPUT', types: ['text', 'tel'] } as const;

const SIGNS: Readonly<Partial<Record<number, string>>> = {
  ...Object.fromEntries(Array.from({ length: 10 }, (_, digit) => [Key.num0 + digit, String(digit)])),
  [Key.point]: '.',
  [Key.add]: '+',
  [Key.minus]: '-',
};

const isTextEntry = (element: Element | null): element is HTMLInputElement =>
  element?.tagName === TEXT_ENTRY_KINDS.tag &&
  TEXT_ENTRY_KINDS.types.some((type) => type === (element as HTMLInputElement).type);

/** Has a key of the desk's number pad type into the field that has the focus. Without one, the key does nothing. */
export function typeWithNumberPad(key: Key): void {
  const field = document.activeElement;
  if (!isTextEntry(field)) return;
  if (key === Key.enter) {
    enter(field);
  } else if (!sendEdit(field, key) && !document.hasFocus()) {
    // A click into the desk's window has taken the focus from the field, which takes nothing without it. So the field
    // is told that it has it.
    field.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
    sendEdit(field, key);
  }
}

/** Sends an edit to the field. True when there was nothing to send, or the field has taken it. */
function sendEdit(field: HTMLInputElement, key: Key): boolean {
  const data = editText(field, key);
  return !data || !field.dispatchEvent(Object.assign(new Event(KEYPAD_EDIT_EVENT, { cancelable: true }), { data }));
}

/**
 * Has a field take its text, which it does when it is left. The browser does not tell it so while another window has
 * the focus.
 */
function enter(field: HTMLInputElement): void {
  let isTold = false;
  field.addEventListener('focusout', () => (isTold = true), { once: true });
  field.dispatchEvent(new Event(KEYPAD_ENTER_EVENT));
  if (!isTold && document.activeElement !== field) field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
}

/** Gives the text after a key. Gives nothing when the key changes no text. */
function editText({ value, selectionStart, selectionEnd }: HTMLInputElement, key: Key): KeypadEdit | undefined {
  const end = selectionEnd ?? value.length;
  let start = selectionStart ?? end;
  const sign = key === Key.back ? '' : SIGNS[key];
  if (sign === undefined) return undefined;
  if (key === Key.back && start === end) start = Math.max(0, start - 1);
  const caret = start + sign.length;
  return { value: value.slice(0, start) + sign + value.slice(end), selectionStart: caret, selectionEnd: caret };
}

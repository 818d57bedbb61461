import { useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

export type TextField = HTMLInputElement | HTMLTextAreaElement;

/** An edit by the on-screen keypad: the `data` of an "inputchange" event, with the whole new text of the field. */
export interface KeypadEdit {
  value: string;
  selectionStart?: number;
  selectionEnd?: number;
}

interface KeypadSettings {
  onEnter: (field: TextField) => void;
  /** Whether this is a password. The control says so, because one that is being shown stands in a text field. */
  isSecret?: boolean;
  disabled?: boolean;
  /**
   * Called when the field is disabled during the typing, and must drop its entry. The desk also types into a window
   * that does not have the focus, where no blur event tells of that.
   */
  onInterrupt: () => void;
}

export const INPUT_FOCUS_EVENT = 'InputFocus';
export const KEYPAD_EDIT_EVENT = 'inputchange';
export const KEYPAD_ENTER_EVENT = 'enter';

const KEYPAD_LOG_TEXT = '数字键盘推送的数据';

/** Tells the on-screen keypad that a field has gained or lost the focus. */
export function notifyInputFocus(isFocus: boolean): void {
  document.dispatchEvent(Object.assign(new UIEvent(INPUT_FOCUS_EVENT), { isFocus }));
}

/** Lets the keypad type into a field from `attach`, at its focus, until `detach`. */
export function useKeypad(settings: KeypadSettings) {
  const latest = useRef(settings);
  latest.current = settings;
  const [keypad] = useState(() => createKeypadLink(() => latest.current));
  const { disabled } = settings;
  useLayoutEffect(() => {
    if (disabled && keypad.detach()) latest.current.onInterrupt();
  }, [keypad, disabled]);
  return keypad;
}

/** Puts a text into a field in the way that typing does, so that the control's filters and reports apply. */
export function typeIntoField(field: TextField, { value, selectionStart = 0, selectionEnd = 0 }: KeypadEdit): void {
  // The setter of the prototype is used. React watches that of the element, and would then see no change.
  Reflect.set(Object.getPrototypeOf(field), 'value', value, field);
  flushSync(() => field.dispatchEvent(new Event('input', { bubbles: true })));
  field.setSelectionRange(selectionStart, selectionEnd);
}

function createKeypadLink(getSettings: () => KeypadSettings) {
  let attached: TextField | undefined;

  function handleEdit(event: Event & { data?: KeypadEdit }) {
    // This tells the keypad that the field takes what it sends.
    event.preventDefault();
    if (getSettings().isSecret) console.info(KEYPAD_LOG_TEXT);
    else console.info(KEYPAD_LOG_TEXT, event.data);
    if (attached && event.data && !attached.readOnly && !attached.disabled) typeIntoField(attached, event.data);
  }

  function handleEnter() {
    if (attached) getSettings().onEnter(attached);
  }

  /** Ends the typing by the keypad. Gives false when the field did not have the focus. */
  function detach(): boolean {
    const wasAttached = attached !== undefined;
    attached?.removeEventListener(KEYPAD_EDIT_EVENT, handleEdit);
    attached?.removeEventListener(KEYPAD_ENTER_EVENT, handleEnter);
    attached = undefined;
    return wasAttached;
  }

  function attach(field: TextField) {
    detach();
    attached = field;
    field.addEventListener(KEYPAD_EDIT_EVENT, handleEdit);
    field.addEventListener(KEYPAD_ENTER_EVENT, handleEnter);
    notifyInputFocus(true);
  }

  return { attach, detach };
}

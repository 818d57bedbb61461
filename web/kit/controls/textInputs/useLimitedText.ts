import {
  type ChangeEvent,
  type ClipboardEvent,
  type CompositionEvent,
  type FocusEvent,
  type KeyboardEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { notifyInputFocus, type TextField, typeIntoField, useKeypad } from '../keypadEvents';
import { isBlankText } from '../textWidth';
import { useLiveState } from '../useLiveState';
import {
  insertComposedText,
  insertPastedText,
  limitTypedText,
  nativeLimitOf,
  type TextEdit,
  type TextLimit,
  type TextSelection,
} from './limitText';

export interface LimitedTextProps {
  value?: string;
  required?: boolean;
  /** Whether the whole text is selected when the field gets the focus. */
  select?: boolean;
  /** Whether the field stands for several objects whose texts differ. */
  mixed?: boolean;
  disabled?: boolean;
  /** Whether Enter makes a new line, in place of ending the entry. */
  supportMultiline?: boolean;
  /** Called after a change or composition and when the field is left. The event's target has the accepted text. */
  onChange?: (event: { target: TextField }) => void;
  onBlur?: (event: FocusEvent<TextField>) => void;
  onFocus?: (event: FocusEvent<TextField>) => void;
  onKeyDown?: (event: KeyboardEvent<TextField>) => void;
  onDefinePressEnter?: (text: string) => void;
  inputFocus?: () => void;
  inputBlur?: () => void;
  updateCursorPos?: (field: TextField) => void;
}

/** The rules by which the two forms of the limited text field differ. */
export interface TextForm extends TextLimit {
  trimsOnBlur: boolean;
  /** What becomes of a blank field: it is reported, or shows `value` again, with or without a call of `inputBlur`. */
  blankOnBlur: 'report' | 'restore' | 'restoreAndTell';
  /** Whether a new `value` also ends a shown error. */
  valueSettlesError: boolean;
}

/** Keeps a text within its limit through typing, pasting, input methods and the keypad. */
export function useLimitedText(
  props: LimitedTextProps,
  form: TextForm,
  field: { get: () => TextField | undefined; isSecret: boolean },
) {
  const { mixed = false, required = false, disabled } = props;
  const value = props.value ?? '';
  const [text, live] = useLiveState(mixed ? '' : value);
  const [composingText, setComposingText] = useState<string>();
  const [isErrorShown, setErrorShown] = useState(false);
  const composition = useRef<TextSelection>(undefined);
  const keypad = useKeypad({ onEnter: endEntry, isSecret: field.isSecret, disabled, onInterrupt: dropEntry });

  useLayoutEffect(() => {
    // While the texts differ, only the operator's own is shown, when it is handed back.
    live.set(mixed && value !== live.get() ? '' : value);
    if (form.valueSettlesError && !isBlankText(value)) setErrorShown(false);
  }, [live, value, mixed, form.valueSettlesError]);

  /** Shows the true text again. What was typed into a field that is disabled before it was left was never taken. */
  function dropEntry() {
    composition.current = undefined;
    setComposingText(undefined);
    live.set(mixed ? '' : value);
  }

  function accept(edit: TextEdit, event: { target: TextField }) {
    const element = field.get() ?? event.target;
    if (element.value !== edit.text) {
      element.value = edit.text;
      element.setSelectionRange(edit.caret, edit.caret);
    }
    // The framework hands its change handlers a copy of the element, which needs the text too.
    if (event.target !== element) event.target.value = edit.text;
    live.set(edit.text);
    if (!isBlankText(edit.text)) setErrorShown(false);
    props.onChange?.(event);
    props.updateCursorPos?.(element);
  }

  function endEntry(element: TextField) {
    if (props.supportMultiline) return;
    element.blur();
    if (!mixed || live.get() !== '') props.onDefinePressEnter?.(live.get());
  }

  function onChange(event: ChangeEvent<TextField>) {
    const { value: typed, selectionEnd } = event.target;
    // The text stays untouched while it is being composed, since any change would break off the input method.
    if (composition.current) setComposingText(typed);
    else accept(limitTypedText({ text: typed, caret: selectionEnd ?? typed.length }, form), event);
  }

  function onPaste(event: ClipboardEvent<TextField>) {
    const element = event.currentTarget;
    if (element.readOnly) return;
    const { text: before, start, end } = selectionOf(element);
    const pasted = event.clipboardData.getData('Text');
    const edit = insertPastedText({ text: before, start, end }, pasted, form);
    const whole = before.slice(0, start) + pasted + before.slice(end);
    // A paste that needs no cut is left to the browser, which can undo it.
    if (edit?.text === whole && whole.length <= (nativeLimitOf(before, form) ?? Infinity)) return;
    event.preventDefault();
    if (edit) typeIntoField(element, { value: edit.text, selectionStart: edit.caret, selectionEnd: edit.caret });
  }

  function onCompositionStart(event: CompositionEvent<TextField>) {
    composition.current = selectionOf(event.currentTarget);
    setComposingText(event.currentTarget.value);
  }

  function onCompositionEnd(event: CompositionEvent<TextField>) {
    const replaced = composition.current ?? selectionOf(event.currentTarget);
    composition.current = undefined;
    setComposingText(undefined);
    accept(insertComposedText(replaced, event.data, form), event as typeof event & { target: TextField });
  }

  function onKeyDown(event: KeyboardEvent<TextField>) {
    props.onKeyDown?.(event);
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || props.supportMultiline) return;
    event.preventDefault();
    // The key may still be held from opening the dialog of this field, or from a try that was refused.
    if (!event.repeat) endEntry(event.currentTarget);
  }

  function onFocus(event: FocusEvent<TextField>) {
    keypad.attach(event.target);
    if (props.select) event.target.select();
    props.inputFocus?.();
    props.onFocus?.(event);
  }

  function onBlur(event: FocusEvent<TextField>) {
    notifyInputFocus(false);
    keypad.detach();
    const isBlank = isBlankText(live.get());
    // To pass through a mixed field must not give all its objects one text.
    if (mixed && isBlank) {
      live.set('');
      return props.inputBlur?.();
    }
    setErrorShown(required && isBlank);
    if (isBlank && form.blankOnBlur !== 'report') {
      live.set(value);
      return form.blankOnBlur === 'restoreAndTell' ? props.inputBlur?.() : undefined;
    }
    const left = form.trimsOnBlur ? live.get().trim() : live.get();
    event.target.value = left;
    live.set(left);
    props.onChange?.(event);
    props.onBlur?.(event);
    props.inputBlur?.();
  }

  return {
    text: composingText ?? text,
    nativeLimit: nativeLimitOf(text, form),
    isErrorShown: isErrorShown && required,
    revert: live.set,
    fieldHandlers: { onChange, onPaste, onCompositionStart, onCompositionEnd, onKeyDown, onFocus, onBlur },
  };
}

function selectionOf({ value, selectionStart, selectionEnd }: TextField): TextSelection {
  return { text: value, start: selectionStart ?? value.length, end: selectionEnd ?? value.length };
}

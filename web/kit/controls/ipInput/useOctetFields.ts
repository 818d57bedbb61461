import type { InputRef } from 'antd';
import {
  type ChangeEvent,
  type ClipboardEvent,
  type FocusEvent,
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { isStrayCharacter } from '../isStrayCharacter';
import { keepEscape } from '../keepEscape';
import { KEYPAD_EDIT_EVENT, type KeypadEdit, useKeypad } from '../keypadEvents';
import { useLiveState } from '../useLiveState';
import { type IpType, joinOctets, OCTET_DIGITS, settleOctets, splitAddress, typeOctet } from './octets';

export interface AddressProps {
  value?: string;
  disabled?: boolean;
  ipType?: `${IpType}`;
  /** The lowest first octet. */
  ipFirstMin?: number;
  /** The highest first octet. */
  ipFirstMax?: number;
  onChange?: (address: string) => void;
  /** Called whenever one of the four fields is left. */
  onBlur?: (address: string, event: FocusEvent<HTMLInputElement>) => void;
  /** Called in place of what the Tab key does. Without it, Tab leaves the address like any other field. */
  onTab?: () => void;
}

type KeypadEvent = Event & { data?: KeypadEdit };

/** The keys for a dot, also as a Chinese input method and a number pad with a decimal comma type it. */
const NEXT_FIELD_KEYS = ['.', '。', ','];

/** Makes four fields behave as one. */
export function useOctetFields(props: AddressProps) {
  const { value, ipType = 'ip', ipFirstMin = 1, ipFirstMax, onChange, onBlur, onTab } = props;
  const [octets, live] = useLiveState(splitAddress(value));
  const fields = useRef<(InputRef | null)[]>([]);
  const hasJustAdvanced = useRef(false);
  const isTyped = useRef(false);
  // What the owner had before the operator began to type, since it may hear of every digit.
  const valueBefore = useRef(value);
  // The field that has the focus, or the first. The whole address is one stop of the Tab key.
  const [tabStop, setTabStop] = useState(0);
  const keypad = useKeypad({ onEnter: (field) => field.blur(), disabled: props.disabled, onInterrupt: dropEntry });
  const handleKeypad = useEffectEvent(moveByKeypad);
  useEffect(() => {
    const ending = new AbortController();
    for (const [index, field] of fields.current.entries()) {
      const listen = (event: KeypadEvent) => handleKeypad(index, event);
      field?.input?.addEventListener(KEYPAD_EDIT_EVENT, listen, { signal: ending.signal });
    }
    return () => ending.abort();
  }, []);
  useLayoutEffect(() => live.set(splitAddress(value)), [live, value]);

  /** Shows the true address again. What was typed into one that is disabled before it was left was never taken. */
  function dropEntry(): void {
    isTyped.current = false;
    hasJustAdvanced.current = false;
    setTabStop(0);
    live.set(splitAddress(value));
  }

  /** Puts the focus into a field. Gives false when there is no such field. */
  function focusField(index: number, cursor: 'start' | 'end' | 'all'): boolean {
    fields.current[index]?.focus({ cursor });
    return Boolean(fields.current[index]);
  }

  function report(next: string[]) {
    live.set(next);
    onChange?.(joinOctets(next));
  }

  function type(index: number, text: string): boolean {
    const next = typeOctet(live.get(), index, text, ipFirstMin, ipFirstMax);
    if (!isTyped.current) valueBefore.current = value;
    isTyped.current = true;
    if (next) report(next);
    return Boolean(next);
  }

  /** Gives up what was typed. An address that was sent by accident may put a device out of reach. */
  function takeBackEntry(): void {
    isTyped.current = false;
    report(splitAddress(valueBefore.current));
  }

  /** Carries out a key that moves between the fields. Gives true when it did. */
  function moveByKey(index: number, event: KeyboardEvent<HTMLInputElement>): boolean {
    const { key, shiftKey, currentTarget } = event;
    const { value: text, selectionStart, selectionEnd } = currentTarget;
    if (key === 'Tab' && onTab && !shiftKey) {
      onTab();
      return true;
    }
    if (NEXT_FIELD_KEYS.includes(key)) {
      // After the third digit the focus has already moved on, so the dot of "192." does nothing.
      if (text !== '' && !hasJustAdvanced.current) focusField(index + 1, 'all');
      return true;
    }
    if (key === 'Backspace') return text === '' && focusField(index - 1, 'end');
    if (key === 'ArrowLeft') return selectionEnd === 0 && focusField(index - 1, 'end');
    if (key === 'ArrowRight') return text !== '' && selectionStart === text.length && focusField(index + 1, 'start');
    return isStrayCharacter(event, /\d/);
  }

  /**
   * Carries out an edit of the keypad that concerns another field: a point moves on, and the delete key goes on in the
   * field before when the caret is at the start. Other edits reach this field like typing.
   */
  function moveByKeypad(index: number, event: KeypadEvent): void {
    const { data, target } = event;
    if (!data || !(target instanceof HTMLInputElement)) return;
    const isPoint = data.value.includes('.');
    const isAtStart = data.value === target.value && !data.selectionStart;
    if (!isPoint && !isAtStart) return;
    // This tells the keypad that the edit was taken.
    event.preventDefault();
    event.stopImmediatePropagation();
    if (isPoint) {
      if (target.value !== '' && !hasJustAdvanced.current) focusField(index + 1, 'all');
      hasJustAdvanced.current = false;
      return;
    }
    const before = live.get()[index - 1];
    if (before) type(index - 1, before.slice(0, -1));
    focusField(index - 1, 'end');
  }

  const handlersOf = (index: number) => ({
    ref(field: InputRef | null) {
      fields.current[index] = field;
    },
    onChange({ target: { value: text } }: ChangeEvent<HTMLInputElement>) {
      hasJustAdvanced.current = type(index, text) && text.length >= OCTET_DIGITS && focusField(index + 1, 'all');
    },
    /** Refuses a whole address. The browser would cut it to three digits, and put a wrong number here. */
    onPaste(event: ClipboardEvent<HTMLInputElement>) {
      if (/\D/.test(event.clipboardData.getData('Text').trim())) event.preventDefault();
    },
    onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
      if (event.key === 'Escape' && isTyped.current) {
        keepEscape(event);
        takeBackEntry();
      }
      if (moveByKey(index, event)) event.preventDefault();
      if (event.key !== 'Shift') hasJustAdvanced.current = false;
    },
    onFocus(event: FocusEvent<HTMLInputElement>) {
      setTabStop(index);
      keypad.attach(event.target);
    },
    onBlur(event: FocusEvent<HTMLInputElement>) {
      setTabStop(0);
      keypad.detach();
      hasJustAdvanced.current = false;
      // A mere visit changes nothing. It would make 1.0.0.0 of 0.0.0.0, which stands for no address.
      if (isTyped.current) {
        type(index, live.get()[index] ?? '');
        const settled = settleOctets(live.get(), ipType, ipFirstMin, ipFirstMax);
        if (joinOctets(settled) !== joinOctets(live.get())) report(settled);
        // The entry goes on in the next field, where Escape still takes all of it back.
        isTyped.current = fields.current.some((field) => field?.input && field.input === event.relatedTarget);
      }
      onBlur?.(joinOctets(live.get()), event);
    },
  });

  return { octets, tabStop, handlersOf, focusField };
}

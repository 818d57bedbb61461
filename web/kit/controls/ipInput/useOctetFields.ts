import type { InputRef } from 'antd';
import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { isStrayCharacter } from '../isStrayCharacter';
import { useLiveState } from '../useLiveState';
import { type IpType, joinOctets, OCTET_DIGITS, settleOctets, splitAddress, typeOctet } from './octets';

export interface AddressProps {
  value?: string;
  ipType?: `${IpType}`;
  /** The lowest first octet. */
  ipFirstMin?: number;
  onChange?: (address: string) => void;
  /** Whenever one of the four fields is left. */
  onBlur?: (address: string, event: FocusEvent<HTMLInputElement>) => void;
  /** Takes over the Tab key. Without it Tab leaves the address like any other field. */
  onTab?: () => void;
}

/** The dot, also as a Chinese input method and a number pad with a decimal comma type it. */
const NEXT_FIELD_KEYS = ['.', '。', ','];

/** Makes four fields behave as one. */
export function useOctetFields({ value, ipType = 'ip', ipFirstMin = 1, onChange, onBlur, onTab }: AddressProps) {
  const [octets, live] = useLiveState(splitAddress(value));
  const fields = useRef<(InputRef | null)[]>([]);
  const hasJustAdvanced = useRef(false);
  useLayoutEffect(() => live.set(splitAddress(value)), [live, value]);

  /** Gives false when there is no such field. */
  function focusField(index: number, cursor: 'start' | 'end' | 'all'): boolean {
    fields.current[index]?.focus({ cursor });
    return Boolean(fields.current[index]);
  }

  function report(next: string[]) {
    live.set(next);
    onChange?.(joinOctets(next));
  }

  function type(index: number, text: string): boolean {
    const next = typeOctet(live.get(), index, text, ipFirstMin);
    if (next) report(next);
    return Boolean(next);
  }

  /** Gives true when the key has been dealt with. */
  function moveByKey(index: number, event: KeyboardEvent<HTMLInputElement>): boolean {
    const { key, shiftKey, currentTarget } = event;
    const { value: text, selectionStart, selectionEnd } = currentTarget;
    if (key === 'Tab' && onTab && !shiftKey) {
      onTab();
      return true;
    }
    if (NEXT_FIELD_KEYS.includes(key)) {
      // The dot of "192." belongs to the move that the third digit has made already.
      if (text !== '' && !hasJustAdvanced.current) focusField(index + 1, 'all');
      return true;
    }
    if (key === 'Backspace') return text === '' && focusField(index - 1, 'end');
    if (key === 'ArrowLeft') return selectionEnd === 0 && focusField(index - 1, 'end');
    if (key === 'ArrowRight') return text !== '' && selectionStart === text.length && focusField(index + 1, 'start');
    return isStrayCharacter(event, /\d/);
  }

  const handlersOf = (index: number) => ({
    ref(field: InputRef | null) {
      fields.current[index] = field;
    },
    onChange({ target: { value: text } }: ChangeEvent<HTMLInputElement>) {
      hasJustAdvanced.current = type(index, text) && text.length >= OCTET_DIGITS && focusField(index + 1, 'all');
    },
    onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
      if (moveByKey(index, event)) event.preventDefault();
      if (event.key !== 'Shift') hasJustAdvanced.current = false;
    },
    onBlur(event: FocusEvent<HTMLInputElement>) {
      hasJustAdvanced.current = false;
      type(index, live.get()[index] ?? '');
      const settled = settleOctets(live.get(), ipType, ipFirstMin);
      if (joinOctets(settled) !== joinOctets(live.get())) report(settled);
      onBlur?.(joinOctets(settled), event);
    },
  });

  return { octets, handlersOf, focusField };
}

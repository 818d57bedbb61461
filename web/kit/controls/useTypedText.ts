import type { KeyboardEvent } from 'react';
import { keepEscape } from './keepEscape';
import type { TextField } from './keypadEvents';
import { useLateDisabling } from './useLateDisabling';
import { useLiveState } from './useLiveState';
import { useUnsentNotice } from './useUnsentNotice';

interface TypedTextOptions<Flaw extends string> {
  /** The text that is in force. */
  value: string;
  /** Whether nothing can be changed now. What is left in the field then is told and dropped, never taken later. */
  isDisabled?: boolean;
  /** Whether blanks at the ends belong to the text. */
  isVerbatim?: boolean;
  /** Takes a text that differs from the one in force. One with a flaw stays in the field. */
  take(text: string): Flaw | undefined | Promise<Flaw | undefined>;
  /** Called once nothing typed is left, for a field that is only there while it is typed into. */
  onEnd?(): void;
}

interface TypedText<Flaw> {
  text: string;
  flaw?: Flaw;
  /** Whether the text was handed over, and waits for an answer. */
  isHanded?: true;
}

/**
 * Keeps what is typed into a field until it is taken. Enter or leaving the field hands it over, and Escape gives it up.
 * So a field never shows a text that nobody has taken as the one in force.
 */
export function useTypedText<Flaw extends string = never>(options: TypedTextOptions<Flaw>) {
  const { value, isDisabled = false, isVerbatim = false, take, onEnd } = options;
  const [typed, live] = useLiveState<TypedText<Flaw> | undefined>(undefined);
  const late = useLateDisabling(isDisabled);

  function end(): void {
    live.set(undefined);
    onEnd?.();
  }

  useUnsentNotice(() => {
    const left = live.get();
    if (!left || left.isHanded) return undefined;
    end();
    return left.text === value ? undefined : left.text;
  }, late.isDisabled);

  function handOver(): void {
    const left = live.get();
    if (left?.isHanded || isDisabled) return;
    const text = isVerbatim ? left?.text : left?.text.trim();
    if (!left || text === undefined || text === value) {
      end();
      return;
    }
    const handed: TypedText<Flaw> = { text: left.text, isHanded: true };
    live.set(handed);
    function settle(flaw: Flaw | undefined): void {
      // The operator may be typing the next text already.
      if (live.get() !== handed) return;
      if (flaw) live.set({ text: handed.text, flaw });
      else end();
    }
    const answer = take(text);
    if (answer instanceof Promise) void answer.then(settle);
    else settle(answer);
  }

  return {
    typed: typed?.text,
    flaw: typed?.flaw,
    isWaiting: typed?.isHanded === true,
    field: {
      value: typed?.text ?? value,
      disabled: late.isDisabled,
      onChange({ target: { value: text } }: { target: TextField }): void {
        // Some fields report their text again when they are left.
        if (text !== (live.get()?.text ?? value)) live.set({ text });
      },
      onFocus: () => late.setEntered(true),
      onBlur(): void {
        handOver();
        late.setEntered(false);
      },
      onKeyDown(event: KeyboardEvent<TextField>): void {
        const { key, repeat, currentTarget, nativeEvent } = event;
        if (nativeEvent.isComposing) return;
        if (key === 'Escape') {
          if (live.get()) keepEscape(event);
          end();
        }
        // A key that is held may have opened the field. In a text of several lines it makes a new one.
        if (key !== 'Enter' || repeat || currentTarget.tagName !== 'INPUT') return;
        currentTarget.blur();
        // A wrong text keeps the focus, as Escape could not give it up otherwise. Some fields leave once more at this key.
        if (live.get()?.flaw) queueMicrotask(() => currentTarget.focus());
      },
    },
  };
}

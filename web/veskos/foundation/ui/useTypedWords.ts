import { useEffect, useEffectEvent } from 'react';
import { isKeyTaken } from './useShortcuts';

/** Calls back when one of the words has been typed without a pause, and not into a field. */
export function useTypedWords(words: readonly string[], onTyped: () => void): void {
  const tell = useEffectEvent(onTyped);
  useEffect(() => {
    const longest = Math.max(...words.map(({ length }) => length));
    let typed = '';
    function onKeyDown(event: KeyboardEvent): void {
      // Keys such as Shift write nothing, so they do not interrupt a word.
      if (event.key?.length !== 1) return;
      typed = isKeyTaken(event) ? '' : (typed + event.key.toLowerCase()).slice(-longest);
      if (!words.some((word) => typed.endsWith(word))) return;
      typed = '';
      tell();
    }
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [words]);
}

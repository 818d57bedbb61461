import { useEffect, useEffectEvent } from 'react';
import { isKeyTaken } from './useShortcuts';

/** Calls when one of the words has been typed without a break, and not into a field. The next one counts from its first letter. */
export function useTypedWords(words: readonly string[], onTyped: () => void): void {
  const tell = useEffectEvent(onTyped);
  useEffect(() => {
    const longest = Math.max(...words.map(({ length }) => length));
    let typed = '';
    function onKeyDown(event: KeyboardEvent): void {
      // Shift and the like write nothing.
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

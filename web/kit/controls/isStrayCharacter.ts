import type { KeyboardEvent } from 'react';

/**
 * Whether a key would type a character that the field refuses. Stopped at the key, it leaves the selection as it is. So
 * the digit after a slip still replaces the old number, and is not appended to it.
 */
export function isStrayCharacter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent, allowed: RegExp): boolean {
  return key.length === 1 && !ctrlKey && !metaKey && !altKey && !allowed.test(key);
}

import type { KeyboardEvent } from 'react';

/**
 * Whether a key would type a character that the field refuses. Stopping it at the key keeps the selection, so that the
 * digit after a slip still replaces the old number in place of being appended to it.
 */
export function isStrayCharacter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent, allowed: RegExp): boolean {
  return key.length === 1 && !ctrlKey && !metaKey && !altKey && !allowed.test(key);
}

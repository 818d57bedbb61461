import { isEqual } from './isEqual';

/**
 * Merges a list of keys that was edited with what others have made of it since the edit began. Gives the wanted keys
 * without those that others have taken out, and with those that they have added. A list that was not edited stays as it
 * is now.
 */
export function mergeEdited(wanted: readonly string[], before: readonly string[], now: readonly string[]): string[] {
  if (isEqual(wanted, before)) return [...now];
  const [isWanted, wasThere, isThere] = [new Set(wanted), new Set(before), new Set(now)];
  return [
    ...wanted.filter((key) => isThere.has(key) || !wasThere.has(key)),
    ...now.filter((key) => !wasThere.has(key) && !isWanted.has(key)),
  ];
}

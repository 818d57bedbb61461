import { isObject } from './isRecord';

/** Compares plain data: records, lists and simple values. A field that is `undefined` counts as absent. */
export function isEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isObject(a) || !isObject(b)) return false;
  if (Array.isArray(a) || Array.isArray(b)) {
    return Array.isArray(a) && Array.isArray(b) && a.length === b.length && a.every((one, at) => isEqual(one, b[at]));
  }
  const [first, second] = [a as Record<string, unknown>, b as Record<string, unknown>];
  for (const key in first) if (!isEqual(first[key], second[key])) return false;
  for (const key in second) if (!(key in first) && second[key] !== undefined) return false;
  return true;
}

/** The old value, while the new one says the same, so that nobody is told of a change. */
export const keepIfEqual = <Value>(old: Value | undefined, next: Value): Value =>
  isEqual(old, next) ? (old as Value) : next;

/**
 * Whether a record has all that `part` says of it. A field that is `undefined` there says nothing. The entries of lists
 * are compared in their order.
 */
export function hasPart(whole: unknown, part: unknown): boolean {
  if (!isObject(part) || !isObject(whole)) return isEqual(whole, part);
  if (Array.isArray(part)) {
    return Array.isArray(whole) && whole.length === part.length && part.every((one, at) => hasPart(whole[at], one));
  }
  return Object.entries(part).every(
    ([key, value]) => value === undefined || hasPart((whole as Record<string, unknown>)[key], value),
  );
}

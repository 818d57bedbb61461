/** Whether two lists contain the same texts equally often, in any order. */
export function isSameStringMultiset(a: unknown, b: unknown): boolean {
  if (!Array.isArray(a) || !Array.isArray(b)) throw new TypeError('Both inputs must be arrays');
  if ([...a, ...b].some((entry) => typeof entry !== 'string')) {
    throw new TypeError('Both arrays must contain only strings');
  }
  const sorted = b.toSorted();
  return a.length === b.length && a.toSorted().every((text, index) => text === sorted[index]);
}

/** Gives what all lists have in common, in the order of the last one. */
export function intersectLists<Entry>([first = [], ...others]: readonly (readonly Entry[])[]): Entry[] {
  return others.reduce<Entry[]>((common, list) => list.filter((entry) => common.includes(entry)), [...first]);
}

/** Gives what all lists have in common, in the order of the last one. */
export function intersectLists<Entry>([first = [], ...others]: readonly (readonly Entry[])[]): Entry[] {
  return others.reduce<Entry[]>((common, list) => list.filter((entry) => common.includes(entry)), [...first]);
}

import type { GroupNode } from './records';

/**
 * Puts together what a function gives for each group at the top of a list. For a group that did not change it takes what
 * it has, because one of thousands of sources changes many times a second.
 */
export function perGroup<Item>(make: (group: GroupNode) => readonly Item[]) {
  const known = new WeakMap<GroupNode, readonly Item[]>();
  return (groups: readonly GroupNode[]): Item[] =>
    groups.flatMap((group) => {
      const items = known.get(group) ?? make(group);
      known.set(group, items);
      return items;
    });
}

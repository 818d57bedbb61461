// Makes changed copies of lists. Every unchanged item keeps its identity, and the old list itself is returned when
// nothing has changed, so that no view is drawn again for nothing.
import { keepIfEqual } from '../../../common/isEqual';

type List<Item> = readonly Item[];

export const keepSame = <Item>(old: List<Item>, next: List<Item>) =>
  old.length === next.length && old.every((item, at) => item === next[at]) ? old : next;

export const changeEach = <Item>(list: List<Item>, change: (item: Item) => Item) => keepSame(list, list.map(change));

export const dropWhere = <Item>(list: List<Item>, isGone: (item: Item) => boolean) =>
  keepSame(
    list,
    list.filter((item) => !isGone(item)),
  );

/** Applies the entries in their order, each to the item with the same key. An entry without an item has no effect. */
export function changeNamed<Key extends string, Item extends Record<Key, unknown>, Entry extends Record<Key, unknown>>(
  list: List<Item>,
  key: Key,
  entries: List<Entry>,
  change: (item: Item, entry: Entry) => Item,
): List<Item> {
  const isFor = (item: Record<Key, unknown>) => (entry: Record<Key, unknown>) => entry[key] === item[key];
  return changeEach(list, (item) => entries.filter(isFor(item)).reduce(change, item));
}

/** Takes over the new items as the whole list. Items that are equal to an old one keep its identity. */
export function replaceAll<Item>(list: List<Item>, key: keyof Item, items: List<Item>): List<Item> {
  const known = new Map(list.map((item) => [item[key], item]));
  return keepSame(
    list,
    items.map((item) => keepIfEqual(known.get(item[key]), item)),
  );
}

/**
 * Puts items into a list. An item with a known key replaces the old one in its place, and a new one is added at the
 * end.
 */
export function putItems<Item>(list: List<Item>, key: keyof Item, items: List<Item>): List<Item> {
  const all = new Map(list.map((item) => [item[key], item]));
  for (const item of items) all.set(item[key], keepIfEqual(all.get(item[key]), item));
  return keepSame(list, [...all.values()]);
}

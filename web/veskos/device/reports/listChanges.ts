// Each of these gives the old list when nothing has changed, and keeps the identity of every unchanged item.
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

/** Applies the entries in their order, each to the item with its id. One that names no item is passed over. */
export function changeNamed<Key extends string, Item extends Record<Key, unknown>, Entry extends Record<Key, unknown>>(
  list: List<Item>,
  key: Key,
  entries: List<Entry>,
  change: (item: Item, entry: Entry) => Item,
): List<Item> {
  const isFor = (item: Record<Key, unknown>) => (entry: Record<Key, unknown>) => entry[key] === item[key];
  return changeEach(list, (item) => entries.filter(isFor(item)).reduce(change, item));
}

export function replaceAll<Item>(list: List<Item>, key: keyof Item, items: List<Item>): List<Item> {
  const known = new Map(list.map((item) => [item[key], item]));
  return keepSame(
    list,
    items.map((item) => keepIfEqual(known.get(item[key]), item)),
  );
}

/** A known item is replaced where it stands, and a new one comes last. */
export function putItems<Item>(list: List<Item>, key: keyof Item, items: List<Item>): List<Item> {
  const all = new Map(list.map((item) => [item[key], item]));
  for (const item of items) all.set(item[key], keepIfEqual(all.get(item[key]), item));
  return keepSame(list, [...all.values()]);
}

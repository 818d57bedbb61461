/** Copies a map with these items added under their unique keys. Of two with the same key the later one counts. */
export const mergeByUnique = <Item extends { unique: string }>(
  map: ReadonlyMap<string, Item>,
  items: readonly Item[],
): Map<string, Item> => new Map([...map, ...items.map((item): [string, Item] => [item.unique, item])]);

/** Finds the first key that has this value. */
export const keyOfValue = <Key, Value>(map: ReadonlyMap<Key, Value>, value: Value): Key | undefined =>
  [...map].find(([, held]) => held === value)?.[0];

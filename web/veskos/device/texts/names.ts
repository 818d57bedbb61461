/** Makes names comparable. Names that differ only in case or in the spaces around them look the same in a list. */
export const normalizeName = (name: string | undefined) => (name ?? '').normalize().trim().toLowerCase();

/** Gives the prefix with the lowest number that makes a name which no item has yet. */
export function nextUniqueName<Key extends string>(
  items: readonly Partial<Record<Key, string>>[],
  key: Key,
  prefix: string,
  separator = '-',
): string {
  const taken = new Set(items.map((item) => normalizeName(item[key])));
  for (let number = 1; ; number++) {
    const name = `${prefix}${separator}${number}`;
    if (!taken.has(normalizeName(name))) return name;
  }
}

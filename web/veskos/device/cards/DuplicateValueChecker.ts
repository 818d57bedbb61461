/** Finds the keys that come with more than one value, such as a name that two different cards bear. */
export class DuplicateValueChecker<Item> {
  private readonly duplicateKeys = new Set<unknown>();

  constructor(
    items: readonly Item[],
    private readonly keyOf: (item: Item) => unknown,
    repeatValueOf: (item: Item) => unknown,
  ) {
    const firstValues = new Map<unknown, unknown>();
    for (const item of items) {
      const [key, value] = [keyOf(item), repeatValueOf(item)];
      if (!firstValues.has(key)) firstValues.set(key, value);
      else if (firstValues.get(key) !== value) this.duplicateKeys.add(key);
    }
  }

  duplicateCheck(item: Item): boolean {
    return this.duplicateKeys.has(this.keyOf(item));
  }
}

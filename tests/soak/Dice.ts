import { createHash } from 'node:crypto';

/** Random choices. Dice of the same name give the same throws. */
export class Dice {
  private throwCount = 0;

  constructor(private readonly name: string) {}

  between(least: number, most: number): number {
    const share =
      createHash('sha256')
        .update(`${this.name} ${this.throwCount++}`)
        .digest()
        .readUInt32BE() /
      2 ** 32;
    return least + share * (most - least);
  }

  /** A whole number from `least` to `most`. Both can come. */
  whole(least: number, most: number): number {
    return Math.floor(this.between(least, most + 1));
  }

  chance(share: number): boolean {
    return this.between(0, 1) < share;
  }

  pick<Item>(items: readonly Item[]): Item {
    const item = items[this.whole(0, items.length - 1)];
    if (item === undefined) throw new NothingToChoose();
    return item;
  }

  shuffle<Item>(items: readonly Item[]): Item[] {
    return items
      .map((item) => ({ item, place: this.between(0, 1) }))
      .sort((a, b) => a.place - b.place)
      .map(({ item }) => item);
  }
}

/** Says that the show offers nothing for an action just now, such as no layer to move. That is no fault. */
export class NothingToChoose extends Error {}

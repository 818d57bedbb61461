import { createRandom } from '../../../simulator/createRandom';
import { STEP_NAMES } from './playShow';
import type { Side, Step } from './Stage';

/**
 * How many kinds of steps a show has, at most, of each side. A fault needs two or three kinds that belong together. Drawn
 * among all, these would hardly ever meet, so each show has a few kinds alone, which then come again and again.
 */
const MOST_KINDS: Record<Side, number> = { own: 4, desk: 2, other: 1, fault: 2 };
/** Most steps follow at once, since it is the overlap that matters. After some, everything has ended. */
const PAUSES_MS = [0, 0, 5, 20, 60, 60, 300, 1000, 2500];

/** Draws a show of so many steps. The same seed gives the same one. */
export function drawShow(seed: number, length: number): Step[] {
  const random = createRandom(seed);
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)] as Item;
  const kinds = (Object.keys(MOST_KINDS) as Side[]).flatMap((by) =>
    Array.from({ length: below(MOST_KINDS[by] + 1) }, () => ({ by, name: pick(STEP_NAMES[by]) })),
  );
  if (kinds.length === 0) return [];
  return Array.from({ length }, () => ({ ...pick(kinds), lot: below(100), waitMs: pick(PAUSES_MS) }));
}

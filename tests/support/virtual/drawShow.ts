import { createRandom } from '../../../simulator/createRandom';
import { STEP_NAMES } from './playShow';
import type { Side, Step } from './Stage';

/** Who acts how often. The operator does most, and few things go wrong at once. */
const SIDES: readonly Side[] = ['own', 'own', 'own', 'desk', 'other', 'fault'];
/** Most steps follow at once, since it is the overlap that matters. After some, everything has ended. */
const PAUSES_MS = [0, 0, 5, 20, 20, 60, 60, 300, 2500];

/** Draws a show of so many steps. The same seed gives the same one. */
export function drawShow(seed: number, length: number): Step[] {
  const random = createRandom(seed);
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)] as Item;
  return Array.from({ length }, () => {
    const by = pick(SIDES);
    return { by, name: pick(STEP_NAMES[by]), lot: Math.floor(random() * 100), waitMs: pick(PAUSES_MS) };
  });
}

import { expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { playShow, STEP_NAMES } from '../../../tests/support/virtual/playShow';
import type { Side, Step } from '../../../tests/support/virtual/Stage';

vi.mock('../foundation/logging/logger');

function makeShow(seed: number, length: number): Step[] {
  const random = createRandom(seed);
  const below = (limit: number) => Math.floor(random() * limit);
  const sides: Side[] = ['own', 'own', 'other', 'other', 'fault', 'desk'];
  return Array.from({ length }, () => {
    const by = sides[below(sides.length)] ?? 'own';
    return { by, name: STEP_NAMES[by][below(STEP_NAMES[by].length)] ?? '', lot: below(1000), waitMs: below(80) };
  });
}

test.each([1, 2])(
  'a show with seed %i goes the same way each time, and nothing is wrong at its end',
  {
    timeout: 60_000,
  },
  async (seed) => {
    // The first page of a process fills caches, and so takes another way than all later ones.
    await playShow([]);
    const outcome = await playShow(makeShow(seed, 80));
    expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBeUndefined();
    expect(await playShow(makeShow(seed, 80))).toEqual(outcome);
  },
);

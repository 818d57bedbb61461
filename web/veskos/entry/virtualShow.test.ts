import { beforeAll, expect, test, vi } from 'vitest';
import { drawShow } from '../../../tests/support/virtual/drawShow';
import { playShow } from '../../../tests/support/virtual/playShow';

vi.mock('../foundation/logging/logger');

// The first page of a process fills caches, and so takes another way than all later ones.
beforeAll(() => playShow([]));

test.each([2, 3])('a show with seed %i goes well, and the same way each time', async (seed) => {
  const show = drawShow(seed, 40);
  const outcome = await playShow(show);
  expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBeUndefined();
  expect(await playShow(show)).toEqual(outcome);
});

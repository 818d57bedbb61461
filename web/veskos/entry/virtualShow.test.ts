import { beforeAll, expect, test, vi } from 'vitest';
import { drawShow } from '../../../tests/support/virtual/drawShow';
import { playShow } from '../../../tests/support/virtual/playShow';

vi.mock('../foundation/logging/logger');

// The first page of a process fills caches, and so takes another way than all later ones.
beforeAll(() => playShow([]));

// Each of these has much to do, and the faults are of many kinds.
test.each([2, 10, 13, 16, 17, 19, 22, 23])('a show with seed %i goes well', async (seed) => {
  const outcome = await playShow(drawShow(seed, 40));
  expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBeUndefined();
});

test('a show goes the same way each time', async () => {
  const show = drawShow(17, 40);
  expect(await playShow(show)).toEqual(await playShow(show));
});

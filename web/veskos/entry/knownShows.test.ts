import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { playShow } from '../../../tests/support/virtual/playShow';
import { readKnownShows, readShow } from '../../../tests/support/virtual/showText';

vi.mock('../foundation/logging/logger');

beforeAll(() => playShow([]));

const shows = readKnownShows(
  readFileSync(new URL('../../../tests/support/virtual/shows.txt', import.meta.url), 'utf8'),
);

test.each(shows)('$line', async ({ line, fault }) => {
  const outcome = await playShow(readShow(line));
  expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBe(fault);
});

/*
 * Judges endings against a count of memory kills that the test sets itself.
 */
import { expect, test } from 'vitest';
import { createEndJudge } from './endReason';

test('a kill for lack of memory is told from one by hand, and each counts once', () => {
  let kills = 3;
  const judge = createEndJudge(() => kills);
  expect(['SIGKILL', 'killed', 'SIGTERM', 'SIGSEGV', null].map(judge)).toEqual([
    'killed',
    'killed',
    'killed',
    'crashed',
    'crashed',
  ]);
  // SIGTERM does not read the count, so 'killed' gets the one new kill and SIGKILL finds none
  // left.
  kills++;
  expect(['SIGTERM', 'killed', 'SIGKILL'].map(judge)).toEqual(['killed', 'oom', 'killed']);
});

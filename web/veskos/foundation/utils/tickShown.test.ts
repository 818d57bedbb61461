import { expect, test } from 'vitest';
import { tickShown } from './tickShown';

test.for([
  ['all that is shown is ticked', [], [1, 2], [1, 2]],
  ['what a search hides is left alone', [7], [1], [7, 1]],
  ['a second time the shown ones are cleared', [7, 1, 2], [2, 1], [7]],
  ['a search without a result changes nothing', [7], [], [7]],
] as const)('%s', ([, ticked, shown, next]) => {
  expect(tickShown(ticked, shown)).toEqual(next);
});

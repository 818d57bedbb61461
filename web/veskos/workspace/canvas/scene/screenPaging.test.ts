import { expect, test } from 'vitest';
import { computeDrawStartIndex } from './screenPaging';

test.each([
  ['abcd', 'axcd', 0, 1],
  ['abcd', 'abcde', 0, 3],
  ['abcd', 'abc', 2, 1],
  ['ab', 'abcde', 1, 0],
  ['abcd', 'abcd', 2, 2],
  ['abcd', 'cd', 2, 0],
])('two at a time, %s becoming %s goes from %i to %i', (before, now, start, expected) => {
  expect(computeDrawStartIndex([...before], [...now], 2, start)).toBe(expected);
});

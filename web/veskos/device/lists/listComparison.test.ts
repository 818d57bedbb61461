/*
 * Checks that text lists are compared by their counts and that lists are intersected in the order
 * of the last one.
 */
import { expect, it } from 'vitest';
import { intersectLists, isSameStringMultiset } from './listComparison';

it('compares lists of texts in any order, with their repeats', () => {
  expect(isSameStringMultiset([...'aba'], [...'baa'])).toBe(true);
  // Length and distinct texts agree here, so only the counts differ.
  expect(isSameStringMultiset([...'aab'], [...'abb'])).toBe(false);
  expect(isSameStringMultiset(['a'], [...'aa'])).toBe(false);
  expect(() => isSameStringMultiset(['a'], [1])).toThrow('only strings');
});

it('intersects lists without changing them', () => {
  // Both lists have 2 and 3, and the last one has 3 first.
  expect(
    intersectLists(
      Object.freeze([
        [1, 2, 3],
        [4, 3, 2],
      ]),
    ),
  ).toEqual([3, 2]);
  expect(intersectLists([])).toEqual([]);
});

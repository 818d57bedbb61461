import { expect, it } from 'vitest';
import { intersectLists } from './listComparison';

it('intersects lists without changing them', () => {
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

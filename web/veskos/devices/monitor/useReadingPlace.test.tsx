/*
 * Follows the number of the first row through three changes of the list: at the top, further down,
 * and with another subject.
 */
import '../../../../tests/support/drawnInProcess';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { useReadingPlace } from './useReadingPlace';

afterEach(cleanup);

test('rows that come above the one that is read move the start of the list, and not that row', () => {
  const { result, rerender } = renderHook(
    ([rows, subject]: [readonly string[], string]) => useReadingPlace(rows, (row) => row, subject),
    { initialProps: [['c', 'b', 'a'], ''] },
  );
  const start = result.current.firstItemIndex;
  const readShift = () => result.current.firstItemIndex - start;
  rerender([['d', 'c', 'b', 'a'], '']);
  expect(readShift(), 'the reader is at the top').toBe(0);

  // The first visible row is now at index 2, which is b.
  result.current.atTopStateChange(false);
  result.current.rangeChanged({ startIndex: start + 2 });
  // One of them is older than the first row, as it comes from another device.
  rerender([['e', 'd', 'c2', 'c', 'b', 'a'], '']);
  // The row b went from index 2 to 4, so the first number drops by 2 and b keeps the number start
  // + 2. Counting only the rows above d would give 1.
  expect(readShift()).toBe(-2);
  rerender([['e', 'b'], 'a search']);
  // Another subject keeps the number reached so far; it does not go back to the start.
  expect(readShift()).toBe(-2);
});

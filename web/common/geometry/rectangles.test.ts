import { describe, expect, it } from 'vitest';
import { rect } from '../../../tests/support/rect';
import { floorRect, getBoundingRect, isPointInRect, isRectIntersecting, sortRectsInRows } from './rectangles';

describe('rectangles', () => {
  it('intersect only with a common area, and hold the points of their edges', () => {
    const square = rect(0, 0, 100, 100);
    expect(isRectIntersecting(square, rect(100, 0, 100, 100))).toBe(false);
    expect(isRectIntersecting(square, rect(100, 0, 100, 100), { x: -1, y: 99 })).toBe(true);
    expect(isRectIntersecting(square, rect(50, 50, 0, 10))).toBe(false);
    expect(isPointInRect({ x: 100, y: 100 }, square)).toBe(true);
    expect(isPointInRect({ x: 100, y: 101 }, square)).toBe(false);
  });

  it('have a bounding box, however many they are', () => {
    expect(getBoundingRect([])).toEqual(rect(0, 0, 0, 0));
    expect(floorRect(getBoundingRect([rect(-0.5, 2, 10, 1), rect(20, 5.5, 1.2, 1)]))).toEqual(rect(-1, 2, 21, 4));
    expect(getBoundingRect(Array.from({ length: 200_000 }, (_, x) => rect(x, 0, 1, 1)))).toEqual(
      rect(0, 0, 200_000, 1),
    );
  });

  it('are put in reading order without a change to the given list', () => {
    const [left, right, overlapping, below] = [
      rect(0, 10, 100, 100),
      rect(100, 0, 100, 100),
      rect(50, 20, 100, 100),
      rect(0, 200, 100, 100),
    ];
    expect(sortRectsInRows(Object.freeze([below, overlapping, right, left]))).toEqual([
      left,
      right,
      overlapping,
      below,
    ]);
  });
});

/*
 * Checks the scale and place of fitted content, and that a zoom holds the content under the
 * pointer.
 */
import { expect, test } from 'vitest';
import { fitViewport, getResponsiveScale, toContentPoint, toViewRect, zoomViewport } from './viewport';

/**
 * Less the margin of 80, this leaves 1000 by 500.
 */
const VIEW = { width: 1080, height: 580 };

// 1000 / 2189 is 0.4568, which rounding would make 0.457. Without a size the division gives
// Infinity, which is clamped to 8.
test.each([
  ['by its width', { width: 1000, height: 100 }, 1],
  ['by its height', { width: 100, height: 1000 }, 0.5],
  ['never rounded up', { width: 2189, height: 10 }, 0.456],
  ['with a limit when it has no size', { width: 0, height: 0 }, 8],
])('content is fitted %s', (_, content, scale) => {
  expect(getResponsiveScale(content, VIEW)).toBe(scale);
});

test('content away from the origin comes to the middle', () => {
  const content = { x: -3000, y: 700, width: 2000, height: 400 };
  expect(toViewRect(fitViewport(content, VIEW), content)).toEqual({ x: 40, y: 190, width: 1000, height: 200 });
});

// The factor 1000 asks for a scale of 250, so the point must also hold at the limit.
test.each([2, 1000])('a zoom by %d keeps what lies under the pointer', (factor) => {
  const before = { x: 30, y: -10, scale: 0.25 };
  const pointer = { x: 400, y: 120 };
  const after = zoomViewport(before, factor, pointer);
  expect(after.scale).toBe(Math.min(0.25 * factor, 8));
  expect(toContentPoint(after, pointer)).toEqual(toContentPoint(before, pointer));
});

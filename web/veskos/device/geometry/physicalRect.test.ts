/*
 * Halves a window at scale 2, where the width of 50 is raised to the minimum of 64, and leaves it
 * alone while the physical size is off.
 */
import { expect, test } from 'vitest';
import { toUnscaledWindow } from './physicalRect';

test('a window never gets smaller in pixels than a layer may be', () => {
  const size = { enable: 1, scale: { width: 2, height: 2 } };
  const rect = { x: 10, y: 10, width: 100, height: 200 };
  expect(toUnscaledWindow(rect, size)).toEqual({ x: 5, y: 5, width: 64, height: 100 });
  expect(toUnscaledWindow(rect, { ...size, enable: 0 })).toEqual(rect);
});

/*
 * Round trips from units to pixels and back must return the typed number while a pixel is at most
 * one unit long.
 */
import { expect, test } from 'vitest';
import { toPhysicalLength, toPixelLength } from './physicalLength';

test('a length comes back as the number that was typed, where the unit is longer than a pixel', () => {
  const typed = Array.from({ length: 30 }, (_, at) => at);
  for (const unitsPerPixel of [0.3, 0.52, 0.9, 1]) {
    const shown = typed.map((length) => toPhysicalLength(toPixelLength(length, unitsPerPixel), unitsPerPixel));
    expect(shown).toEqual(typed);
  }
  // At 2.6 units per pixel, one pixel shows 2 and two show 5, so 3 and 4 cannot be shown and take
  // the nearest pixel count.
  expect([3, 4, 5].map((length) => toPixelLength(length, 2.6))).toEqual([1, 2, 2]);
});

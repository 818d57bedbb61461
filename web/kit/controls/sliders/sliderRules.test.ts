/*
 * Checks the pure rules for snapping, ticks and track colours with worked numbers, without
 * rendering a slider.
 */
import { expect, it } from 'vitest';
import { paintDisabledAreas, snapToMarks, tickCount } from './sliderRules';

// At 97 and 3 a mark is within reach but outside the range, so the limit wins over it.
it.each([
  [47, 5, 50],
  [40, 5, 40],
  [47, 0, 47],
  [120, 5, 90],
  [97, 5, 90],
  [3, 5, 10],
])('a handle at %d with the reach %d rests at %d in a range of 10 to 90', (value, reach, rest) => {
  expect(snapToMarks(value, [0, 50, 100], reach, { min: 10, max: 90 })).toBe(rest);
});

it('counts one tick a step, and never more than can be told apart', () => {
  // In binary 0.7 / 0.1 falls just short of 7, and truncating it uncleaned would lose a tick.
  expect(tickCount({ start: 0, end: 0.7 }, 0.1)).toBe(8);
  expect(tickCount({ start: 1, end: 5 }, undefined)).toBe(5);
  expect(tickCount({ start: 0, end: 500_000 }, 1)).toBe(101);
  expect(tickCount({ start: 5, end: 0 }, 1)).toBe(0);
});

it('paints what lies outside the allowed range, also under the filled part', () => {
  const colors = { disabled: 'off', rail: 'rail', accent: 'on' };
  // The fill ends at 80, so the 40 below the range is half of it.
  expect(paintDisabledAreas({ start: 0, end: 200 }, { start: 40, end: 160 }, 80, colors, 'right')).toEqual({
    rail: 'linear-gradient(to right, off 20%, rail 20% 80%, off 80%)',
    track: 'linear-gradient(to right, off 50%, on 50%)',
  });
});

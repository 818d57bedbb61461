/*
 * Checks the drawn height and the lit lights of a T-bar for readings in both directions.
 */
import { expect, test } from 'vitest';
import { countLitSegments, getTbarTravelPx, isSegmentLit, TBAR_LIGHT_SEGMENTS } from './leverPicture';

const [DOWN, UP] = [0, 1];

// At 51 of 255 the share is 0.2: 32 of 160 pixels upwards, 128 downwards, and floor(0.2 * 11) + 1
// = 3 lights.
test.for([
  [0, 255, UP, 0, ''],
  [255, 255, UP, 160, '0 1 2 3 4 5 6 7 8 9 10 11'],
  [51, 255, UP, 32, '9 10 11'],
  [255, 255, DOWN, 0, '0 1 2 3 4 5 6 7 8 9 10 11'],
  [51, 255, DOWN, 128, '0 1 2'],
  [0, 0, DOWN, 0, ''],
] as const)('a T-bar at %i of %i', ([mapValue, maxValue, direction, travelPx, lights]) => {
  const reading = { mapValue, minValue: 0, maxValue, direction };
  const lit = TBAR_LIGHT_SEGMENTS.filter((segment) => isSegmentLit(segment, countLitSegments(reading), direction));
  expect([getTbarTravelPx(reading), lit.join(' ')]).toEqual([travelPx, lights]);
});

/*
 * Checks which levers are offered for a check, and how a reading turns into the travel of the
 * picture and the number of lights.
 */
import { expect, test } from 'vitest';
import { LeverDirection } from '../../foundation/enums/deskConfig';
import { buildSliderCheckList, countLitSegments, getTbarTravelPx } from './sliders';

test('the T-bar is checked alone or with all faders', () => {
  expect(buildSliderCheckList(false)).toEqual([{ key: 0, value: 'common-check-Sider-0', type: 2, index: 3 }]);
  expect(buildSliderCheckList(true).map(({ index }) => index)).toEqual([3, 4, 5, 6, 7, 8, 9, 10, 11]);
});

// For 51 of 255 the share is 0.2: downwards that gives 160 * 0.8 = 128 px, and floor(0.2 * 11) + 1
// = 3 lights.
test.for([
  [0, 255, LeverDirection.up, 0, 0],
  [255, 255, LeverDirection.up, 160, 12],
  [255, 255, LeverDirection.down, 0, 12],
  [51, 255, LeverDirection.down, 128, 3],
  [0, 0, LeverDirection.down, 0, 0],
] as const)('a T-bar at %i of %i', ([mapValue, maxValue, direction, travelPx, lights]) => {
  const reading = { mapValue, minValue: 0, maxValue, direction };
  expect([getTbarTravelPx(reading), countLitSegments(reading)]).toEqual([travelPx, lights]);
});

/*
 * Checks both lists of levers: the T-bar at index 3, or nine levers up to index 11.
 */
import { expect, test } from 'vitest';
import { buildSliderCheckList } from './sliders';

test('the T-bar is checked alone or with all faders', () => {
  expect(buildSliderCheckList(false)).toEqual([{ key: 0, value: 'common-check-Sider-0', type: 2, index: 3 }]);
  expect(buildSliderCheckList(true).map(({ index }) => index)).toEqual([3, 4, 5, 6, 7, 8, 9, 10, 11]);
});

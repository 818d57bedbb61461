/*
 * Checks the range that a held layer gets, counted from the edge of a screen that itself starts at
 * 100.
 */
import { expect, test } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import { limitMove } from './limitMove';

const SCREEN = rect(100, 0, 1920, 1080);
const place = (x: number, y: number, mayLeaveScreen = false) => ({ window: rect(x, y, 640, 360), mayLeaveScreen });

// In the third row the other layer stands at 1100 and may reach 1280, so the held one goes from
// 200 to 380.
test.each([
  ['a layer stays on its screen', [place(300, 90)], [0, 1280, 0, 720]],
  ['one that may leave it can still be picked', [place(300, 90, true)], [-576, 1856, -296, 1016]],
  ['the first that meets an edge stops all', [place(300, 90), place(1200, 0)], [0, 380, 90, 720]],
  ['one that is beyond an edge does not jump', [place(40, 90)], [-60, 1280, 0, 720]],
])('%s', (_, group, expected) => {
  const [held] = group;
  const { minx, maxx, miny, maxy } = limitMove(held?.window ?? SCREEN, group, SCREEN);
  expect([minx, maxx, miny, maxy]).toEqual(expected);
});

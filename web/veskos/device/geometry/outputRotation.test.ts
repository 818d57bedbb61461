/*
 * Checks the new corners of an output and its crop after turns, including 360 and negative angles.
 */
import { expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { getRotatedOutputGeometry } from './outputRotation';

// The crop's centre is at 1110, 570. At 90 degrees the bottom left corner 1000, 750 lands on 930,
// 460.
it.each([
  [0, { x: 1000, y: 500 }, { x: 10, y: 20 }],
  [360, { x: 1000, y: 500 }, { x: 10, y: 20 }],
  [90, { x: 930, y: 460 }, { x: 130, y: 10 }],
  [180, { x: 820, y: 390 }, { x: 190, y: 130 }],
  [270, { x: 1040, y: 280 }, { x: 20, y: 190 }],
  [-90, { x: 1040, y: 280 }, { x: 20, y: 190 }],
])('an output turns by %i degrees about the centre of its crop', (angle, pos, crop) => {
  expect(getRotatedOutputGeometry({ ...rect(1000, 500, 400, 250), angle }, rect(10, 20, 200, 100))).toEqual({
    pos: { ...pos, width: 400, height: 250 },
    crop: { ...crop, width: 200, height: 100 },
  });
});

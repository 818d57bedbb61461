import { expect, test } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import { type CropEdge, moveCropFrame } from './moveCropFrame';

const PICTURE = { width: 1920, height: 1080 };
const FRAME = rect(100, 200, 800, 600);

test.for<[CropEdge | undefined, number, number, ReturnType<typeof rect>]>([
  ['left', 50, 999, rect(150, 200, 750, 600)],
  ['left', -500, 0, rect(0, 200, 900, 600)],
  ['left', 5000, 0, rect(836, 200, 64, 600)],
  ['right', 5000, 0, rect(100, 200, 1820, 600)],
  ['top', 0, -500, rect(100, 0, 800, 800)],
  ['bottom', 0, -5000, rect(100, 200, 800, 64)],
  [undefined, 5000, -5000, rect(1120, 0, 800, 600)],
])('the edge %s, moved by %i and %i, stays within the picture', ([edge, x, y, moved]) => {
  expect(moveCropFrame(FRAME, edge, { x, y }, PICTURE, 64)).toEqual(moved);
});

/*
 * Checks the pure geometry of placing outputs: clamping, moving, cropping, snapping, aligning,
 * packing and filling a grid. No store or device is involved; small outputs of 200 x 100 go in and
 * the corners of their visible parts are compared. Outputs are named by one letter, which serves
 * as serial number and lets a string such as 'ab' pick several.
 */
import { expect, test } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { placeNewOutput } from '../allocation/placeNewOutput';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';
import { alignOutputs, arrangeOutputs } from './alignOutputs';
import { clampOutputPosition, moveOutputs } from './moveOutputs';
import { toMoveGesture, toResizeGesture } from './outputGestures';
import { listFreeCells, snapOutputsToTemplate } from './quickGrid';
import { type ResizeHandle, resizeOutput } from './resizeOutput';

/** Makes an output. All have the same id, each on a device of its own. */
const output = (sn: string, x: number, y: number, crop = rect(0, 0, 200, 100)): ScreenOutput => ({
  sn,
  interfaceId: 1,
  interfaceOnline: 1,
  name: sn,
  pos: rect(x, y, 200, 100),
  crop,
  feather: [{ type: 2, enable: 1, gamma: 22, width: 30 }],
  rotate: { enable: 1, angle: 180 },
  area: [{ index: 0, enable: 1, ...rect(1, 2, 3, 4), feather: [] }],
});
/**
 * Turns 'ab' into 'a_1' and 'b_1', the keys of those outputs.
 */
const keys = (names: string) => [...names].map((sn) => `${sn}_1`);
const corners = (outputs: Outputs) => outputs.map(getOutputVisibleRect).map(({ x, y }) => [x, y]);
/**
 * The default grid of one cell has no free cells, so a test that needs some must pass more rows or
 * columns.
 */
const mosaicOf = (outputs: ScreenOutput[], row = 1, column = 1) =>
  ({ outputs, splice: { row, column }, window: rect(0, 0, 200, 100) }) as Parameters<typeof placeNewOutput>[0];

// The limit is 500,000 each way, and the smaller of frame and crop has to fit before it. A frame
// of 1920 is held back by its crop of 1000, a frame of 800 by its own width.
test.each([
  [1920, -9e6, -500_000],
  [1920, 9e6, 499_000],
  [800, 9e6, 499_200],
])('a frame %i wide with a crop of 1000, put at %i, ends at %i', (width, x, expected) => {
  expect(clampOutputPosition({ pos: rect(x, 5, width, 9), crop: rect(0, 0, 1000, 9) })).toEqual({ x: expected, y: 5 });
});

// The right output can go no further than 499,800, a shift of 499,600, and the left one must take
// the same shift instead of its own longer one. The 0.4 rounds away.
test('a group that meets the limit keeps its shape, and a move changes nothing but the position', () => {
  const outputs = [output('a', 0, 0), output('b', 200, 0), output('c', 0, 100)];
  const moved = moveOutputs(outputs, keys('ab'), { x: 9e6, y: 0.4 });
  expect(corners(moved)).toEqual([
    [499_600, 0],
    [499_800, 0],
    [0, 100],
  ]);
  expect({ ...moved[0], pos: outputs[0]?.pos }).toEqual(outputs[0]);
});

// The crop starts as 10, 10, 150 x 80 in a frame of 200 x 100. An axis with 0 in the handle
// ignores the drag, and the edge opposite the handle stays put. So the last case keeps its right
// edge at 160 and stops at a width of 64, which gives x 96.
test.each<[ResizeHandle, number, number, ReturnType<typeof rect>]>([
  [{ x: 1, y: 0 }, -20, 99, rect(10, 10, 130, 80)],
  [{ x: 1, y: 1 }, 999, 999, rect(10, 10, 190, 90)],
  [{ x: -1, y: -1 }, -999, 5, rect(0, 15, 160, 75)],
  [{ x: -1, y: 1 }, 999, -999, rect(96, 10, 64, 64)],
])('handle %j dragged by %i, %i crops within the frame', (handle, x, y, crop) => {
  const before = output('a', 7, 7, rect(10, 10, 150, 80));
  expect(resizeOutput(before, handle, { x, y })).toEqual({ ...before, crop });
});

test('a dragged output or edge snaps to its neighbour, and only within reach', () => {
  const outputs = [output('a', 0, 0), output('b', 500, 300)];
  const drag = { outputs, keys: keys('b'), freeCells: [], offset: { x: -296, y: -297 }, reach: 5 };
  // The drag alone ends at 204, 3. That is 4 and 3 from the neighbour's right and top edges:
  // within a reach of 5, beyond a reach of 2.
  expect(corners(toMoveGesture(drag).change(outputs))[1]).toEqual([200, 0]);
  expect(corners(toMoveGesture({ ...drag, reach: 2 }).change(outputs))[1]).toEqual([204, 3]);

  const lapped = [output('a', 0, 0), output('b', 170, 0)];
  // The left edge goes from 170 to 197 and snaps on to 200, so 30 is cropped. The 9 downwards has
  // no effect.
  const resize = toResizeGesture({ ...drag, outputs: lapped, offset: { x: 27, y: 9 } }, { x: -1, y: 0 });
  expect(resize.change(lapped)[1]?.crop).toEqual(rect(30, 0, 170, 100));
});

test('aligning and arranging go by the visible parts, row by row, and leave the others alone', () => {
  const outputs = [
    output('a', 400, 0),
    output('b', 0, 10, rect(50, 0, 100, 100)),
    output('c', 700, 300),
    output('d', 9, 9),
  ];
  // The box ends at 900. The second output shows only 100 of its 200 pixels, so it starts at 800
  // and not 700.
  expect(corners(alignOutputs(outputs, keys('abc'), 'x', 'end'))).toEqual([
    [700, 0],
    [800, 10],
    [700, 300],
    [9, 9],
  ]);
  expect(corners(alignOutputs(outputs, keys('bc'), 'y', 'start'))).toEqual([
    [400, 0],
    [50, 10],
    [700, 10],
    [9, 9],
  ]);
  // The first two share a row, so one is packed behind the other at 150. The third has its row to
  // itself and goes back to the start, 50.
  expect(corners(arrangeOutputs(outputs, keys('abc'), 'x'))).toEqual([
    [150, 0],
    [50, 10],
    [50, 300],
    [9, 9],
  ]);
});

test('a grid is filled in reading order, and its free cells last until an output leaves the grid', () => {
  const outputs = [output('a', 900, 10), output('b', 0, 0), output('c', 430, 20)];
  const gridded = [...snapOutputsToTemplate({ row: 2, col: 2 }, outputs)];
  // Reading order is b, c, a despite the small differences in height, so a opens the second row.
  // The result keeps the order of the input.
  expect(corners(gridded)).toEqual([
    [0, 100],
    [0, 0],
    [200, 0],
  ]);
  expect(listFreeCells(mosaicOf(gridded, 2, 2))).toEqual([rect(200, 100, 200, 100)]);
  // A lone output in the second row still fits a grid that starts at the origin, which leaves
  // three cells.
  expect(listFreeCells(mosaicOf(gridded.slice(0, 1), 2, 2))).toHaveLength(3);
  expect(listFreeCells(mosaicOf(outputs, 2, 2))).toEqual([]);
});

// The point is the middle of the new output: 900, 900 gives the corner 800, 850. The third case
// has nine columns of 200, and 810 falls into the one that starts at 800.
test.each([
  ['beside an output joins it', 1, { x: 260, y: 70 }, { x: 200, y: 0 }],
  ['far away stays there', 1, { x: 900, y: 900 }, { x: 800, y: 850 }],
  ['in a free cell fills it', 9, { x: 810, y: 99 }, { x: 800, y: 0 }],
  ['by a key goes to the right', 1, undefined, { x: 200, y: 0 }],
])('a connector dropped %s', (_case, columns, point, corner) => {
  expect(placeNewOutput(mosaicOf([output('a', 0, 0)], 1, columns), { width: 200, height: 100 }, point)).toEqual(corner);
});

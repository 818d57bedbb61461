import { expect, test } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { getSnapReach } from '../view/windowPlacement';
import { type HeldLayer, moveWindows, type WindowStep } from './moveWindows';
import { resizeWindows } from './resizeWindows';

const bounds = rect(1000, 0, 2000, 1000);
const FREE = { bounds, snapTargets: [], snapReach: 10 };
const SNAPPING = { ...FREE, snapTargets: [bounds] };
const BOX = rect(1200, 200, 400, 200);

const held = (window: Rectangle, more?: Partial<HeldLayer>): HeldLayer => ({
  sn: 'A',
  layerId: 1,
  window,
  canRoam: true,
  ...more,
});
const confined = (window: Rectangle, lockedRatio?: number) => held(window, { canRoam: false, lockedRatio });
const windowsOf = ({ data }: WindowStep) => data.map(({ window }) => window);

test.each([
  ['lands on whole pixels', [held(BOX)], [10.5, -2.5], [rect(1211, 198, 400, 200)]],
  ['keeps a corner of a roaming layer on the screen', [held(BOX)], [-9000, 9000], [rect(664, 936, 400, 200)]],
  ['keeps any other inside', [confined(BOX)], [-9000, 9000], [rect(1000, 800, 400, 200)]],
  ['does not make one that is outside jump', [confined(rect(900, 0, 400, 200))], [-50, 5], [rect(900, 5, 400, 200)]],
  [
    'stops a group as one',
    [held(rect(1500, 0, 64, 64)), confined(BOX)],
    [-300, 0],
    [rect(1300, 0, 64, 64), rect(1000, 200, 400, 200)],
  ],
] as const)('a move %s', (_, layers, [x, y], windows) => {
  expect(windowsOf(moveWindows(layers, { x, y }, FREE))).toEqual(windows);
});

test.each([
  ['keeps the opposite corner', [held(BOX)], [-1, -1], [-100, 50], [rect(1100, 250, 500, 150)]],
  ['by a side leaves the other length', [held(BOX)], [0, 1], [300, 50], [rect(1200, 200, 400, 250)]],
  ['never turns a layer over', [held(BOX)], [-1, 1], [900, -900], [rect(1536, 200, 64, 64)]],
  ['does not make a tiny layer jump', [held(rect(1200, 200, 40, 20))], [1, 0], [10, 0], [rect(1200, 200, 50, 20)]],
  ['keeps a locked shape', [held(BOX, { lockedRatio: 2 })], [1, 1], [10, 100], [rect(1200, 200, 600, 300)]],
  ['keeps it at the least size', [held(BOX, { lockedRatio: 2 })], [1, 0], [-900, 0], [rect(1200, 200, 128, 64)]],
  ['keeps it at the edge of the screen', [confined(BOX, 2)], [1, 0], [9000, 0], [rect(1200, 200, 1600, 800)]],
  [
    'returns to the exact ratio',
    [held(rect(0, 0, 115, 64), { lockedRatio: 16 / 9 })],
    [1, 0],
    [1805, 0],
    [rect(0, 0, 1920, 1080)],
  ],
  [
    'keeps neighbours together',
    [held(rect(0, 0, 100, 100)), held(rect(100, 0, 200, 100))],
    [1, 0],
    [100, 0],
    [rect(0, 0, 133, 100), rect(133, 0, 267, 100)],
  ],
  [
    'stops a group at its smallest',
    [held(rect(0, 0, 128, 100)), held(rect(128, 0, 872, 100))],
    [1, 0],
    [-900, 0],
    [rect(0, 0, 64, 100), rect(64, 0, 436, 100)],
  ],
] as const)('a resize %s', (_, layers, [across, down], [x, y], windows) => {
  expect(windowsOf(resizeWindows(layers, { x: across, y: down }, { x, y }, FREE))).toEqual(windows);
});

test('on a screen whose pixels are drawn four times as high as wide, layers snap equally near on the display', () => {
  const mapping = { from: bounds, to: rect(0, 0, 500, 1000) };
  const around = { ...SNAPPING, snapReach: getSnapReach(mapping) };
  expect(windowsOf(moveWindows([held(BOX)], { x: -180, y: -180 }, around))).toEqual([rect(1000, 20, 400, 200)]);
});

test('a guide shows only where the layer has come to lie', () => {
  expect(moveWindows([held(BOX)], { x: -195, y: 50 }, SNAPPING)).toMatchObject({
    data: [{ window: { x: 1000 } }],
    guides: { x: 1000 },
  });
  const step = resizeWindows([held(BOX, { lockedRatio: 2 })], { x: 1, y: 1 }, { x: 395, y: 95 }, SNAPPING);
  expect([windowsOf(step), step.guides]).toEqual([[rect(1200, 200, 800, 400)], { x: 2000 }]);
});

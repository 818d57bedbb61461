// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import type { Rectangle } from '../../../common/geometry/shapes';
import { getLargestSize, limitPosition, type PlacedBox, type ResizeDirection, resizeBox } from './boxLimits';

function place(element: HTMLElement, { x, y, width, height }: Rectangle): HTMLElement {
  // Set on the single element, because the document of the test has no layout.
  element.getBoundingClientRect = () => new DOMRect(x, y, width, height);
  return element;
}

/** Opens a canvas at twice its size, 50 pixels from the corner of the window, with a box at 100, 40. */
function openBox(): PlacedBox {
  const parent = place(document.createElement('div'), rect(50, 50, 1000, 600));
  // On the page the box is at 50 + 100 * 2 and 50 + 40 * 2, with twice its size.
  const element = place(document.createElement('div'), rect(250, 130, 200, 100));
  // The width without zoom, of which a percentage is taken.
  Object.defineProperty(parent, 'clientWidth', { value: 500 });
  parent.append(element);
  return { ...rect(100, 40, 100, 50), element, scale: 2 };
}

// The parent is 300 high on the canvas, so a box of 50 stops at 250. The window begins at 100 + (0
// - 250) / 2 = -25 and ends at 375 downwards, which leaves 325.
test('a box stays in its parent, in the window and on the canvas', () => {
  const far = { x: -9e9, y: 9e9 };
  expect(limitPosition(openBox(), 'parent')(far)).toEqual({ x: 0, y: 250 });
  Object.assign(window, { innerWidth: 1200, innerHeight: 800 });
  expect(limitPosition(openBox(), 'window')(far)).toEqual({ x: -25, y: 325 });
  expect(limitPosition(openBox(), undefined, { minx: 10 })(far)).toEqual({ x: 10, y: 500_000 });
});

// The side handles at the left and top count the room up to the fixed right and bottom edges: 100
// + 100 = 200 and 40 + 50 = 90. Half of the parent is 250, which is less than the room of 400.
test.each<[ResizeDirection, maxWidth: string | undefined, width: number, height: number]>([
  ['left', undefined, 200, 90],
  ['bottomRight', undefined, 400, 260],
  ['topRight', '50%', 250, 90],
  ['right', '120px', 120, 260],
])('the handle %s pulls to the edge of the parent at most', (direction, maxWidth, width, height) => {
  expect(getLargestSize(openBox(), direction, 'parent', { maxWidth })).toEqual({ width, height });
});

// With the ratio locked, a corner follows the larger factor: `bottomLeft` wishes for 1.1 across
// and 0.9 down, and both sides grow by 1.1.
test.each<[ResizeDirection, lockAspectRatio: boolean, Rectangle]>([
  ['topLeft', false, rect(80, 90, 220, 110)],
  ['right', false, rect(100, 100, 180, 100)],
  ['top', true, rect(80, 90, 220, 110)],
  ['bottomLeft', true, rect(80, 100, 220, 110)],
])('%s, with the ratio locked: %s', (direction, lockAspectRatio, box) => {
  const rules = { least: { width: 64, height: 64 }, largest: { width: 900, height: 900 } };
  const by = { x: -20, y: -10 };
  expect(resizeBox(rect(100, 100, 200, 100), by, { direction, lockAspectRatio, ...rules })).toEqual(box);
});

// The least height of 64 gives a width of 113.8, rounded to 114. Scaling by the rounded shape
// would give a height of 1078 instead of 1080.
test('a box that keeps a ratio has it again after it was tiny', () => {
  const rules = { least: { width: 64, height: 64 }, largest: { width: 4000, height: 4000 }, lockAspectRatio: 16 / 9 };
  const resize = (box: Rectangle, direction: ResizeDirection, x: number, y = 0) =>
    resizeBox(box, { x, y }, { ...rules, direction });
  const tiny = resize(rect(0, 0, 1920, 1080), 'bottomRight', -9000, -9000);
  expect(tiny).toEqual(rect(0, 0, 114, 64));
  expect(resize(tiny, 'right', 1920 - 114)).toEqual(rect(0, 0, 1920, 1080));
  expect(resize(tiny, 'bottom', 0, 1080 - 64)).toEqual(rect(0, 0, 1920, 1080));
});

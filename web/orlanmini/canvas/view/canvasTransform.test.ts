/*
 * Checks the pure geometry behind the zoomable canvas without a DOM. The tests share two
 * placements of the same content in the same room: one fitted whole, one at full scale and moved
 * off its corner. Each test passes a placement through a pan, zoom or pinch function and compares
 * the result with hand-worked numbers.
 */
import { expect, test } from 'vitest';
import { toContentPoint } from '../../../common/geometry/viewport';
import {
  findPinchCenter,
  getScrollBars,
  getVisibleArea,
  getWheelPan,
  panContent,
  placeContent,
  type Wheel,
  zoomContent,
} from './canvasTransform';

const ROOM = { width: 408, height: 308 };
const CONTENT = { width: 1000, height: 500 };
/**
 * The tracks are 400 by 300 once the 8 px bars are taken off, so the scale is min(400/1000,
 * 300/500) = 0.4.
 */
const WHOLE = placeContent(CONTENT, ROOM);
/**
 * At scale 1, x may run from -600 to 0 and y from -200 to 0, so small pans from here meet no edge.
 */
const CLOSE = placeContent(CONTENT, ROOM, { x: -100, y: -50, scale: 1 });

test('content is shown whole at first, and never smaller', () => {
  expect(WHOLE).toMatchObject({ x: 0, y: 0, scale: 0.4 });
  expect(getVisibleArea(WHOLE, ROOM)).toEqual({ width: 408, height: 208 });
  expect(zoomContent(WHOLE, 0.5, { x: 500, y: 250 }, ROOM)).toEqual(WHOLE);
});

test('a zoom keeps the point of the content in its place', () => {
  const centre = { x: 400, y: 200 };
  const after = zoomContent(CLOSE, 2, centre, ROOM);
  expect([after.scale, toContentPoint(after, { x: 300, y: 150 })]).toEqual([2, centre]);
});

test.each<[what: string, wheel: Wheel, x: number, y: number]>([
  ['sideways', { deltaX: 400, deltaY: -300, detail: 0 }, -110, -50],
  ['down when both are equal', { deltaX: 3, deltaY: 3, detail: 0 }, -100, -60],
  ['up without any distance', { deltaX: 0, deltaY: 0, detail: 0 }, -100, -40],
  ['down by an old wheel', { detail: 3 }, -100, -60],
])('the wheel pans ten pixels %s', (_, wheel, x, y) => {
  expect(panContent(CLOSE, getWheelPan(wheel), ROOM)).toMatchObject({ x, y });
});

test('the last step ends at the edge of the content, where the thumb ends too', () => {
  const near = placeContent(CONTENT, ROOM, { x: -596, y: -4, scale: 1 });
  const end = panContent(near, { x: -10, y: 10 }, ROOM);
  expect(end).toMatchObject({ x: -600, y: 0 });
  const { x, w, y } = getScrollBars(end, ROOM);
  // `toEqual` tells -0 from 0, and negating a y of 0 gives -0. Across, 240 + 160 = 400 is the
  // track's end.
  expect([x + w, y]).toEqual([400, -0]);
});

test('a pinch is about the point between the fingers, or the middle when that is unknown', () => {
  const pinch = (clientX: number) =>
    findPinchCenter(
      CLOSE,
      [
        { clientX, clientY: 80 },
        { clientX, clientY: 121 },
      ],
      { left: 20, top: 1 },
      ROOM,
    );
  // Down, 100.5 rounds to 101, less the area's top of 1 and plus the 50 scrolled off: 150.
  expect(pinch(70)).toEqual({ x: 150, y: 150 });
  expect(pinch(0)).toEqual({ x: 304, y: 204 });
});

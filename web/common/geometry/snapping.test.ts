/*
 * Checks `snapRect` with a rectangle of 100 by 40 beside two targets that lie 4 apart, at a reach
 * of 10.
 */
import { expect, test } from 'vitest';
import { snapRect } from './snapping';

const TARGETS = [
  { x: 0, y: 0, width: 1000, height: 600 },
  { x: 1004, y: 0, width: 400, height: 100 },
];

// At x 903 the right edge is at 1003: 3 from the line at 1000, 1 from that at 1004.
test.each([
  ['an edge to an edge', { x: 7, y: 150 }, { offset: { x: -7, y: 0 }, guides: { x: 0 } }],
  ['the middle to the middle', { x: 447, y: 275 }, { offset: { x: 3, y: 5 }, guides: { x: 500, y: 300 } }],
  ['to the nearer of two lines', { x: 903, y: 150 }, { offset: { x: 1, y: 0 }, guides: { x: 1004 } }],
  ['to nothing out of reach', { x: 11, y: 150 }, { offset: { x: 0, y: 0 }, guides: {} }],
])('it snaps %s', (_, point, snap) => {
  expect(snapRect({ ...point, width: 100, height: 40 }, TARGETS, 10)).toEqual(snap);
});

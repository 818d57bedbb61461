import type { Point, Rectangle } from './shapes';

const ORIGIN: Point = { x: 0, y: 0 };

export const rightOf = ({ x, width }: Rectangle) => x + width;
export const bottomOf = ({ y, height }: Rectangle) => y + height;

/**
 * True when the rectangles overlap after `b` was moved by the offset. Rectangles that only share an edge do not
 * overlap, and an empty one never does.
 */
export const isRectIntersecting = (a: Rectangle, b: Rectangle, offset = ORIGIN) =>
  Math.max(a.x, b.x + offset.x) < Math.min(rightOf(a), rightOf(b) + offset.x) &&
  Math.max(a.y, b.y + offset.y) < Math.min(bottomOf(a), bottomOf(b) + offset.y);

/** True when `inner` lies completely inside `outer`. The edges count as inside. */
export const isRectContained = (inner: Rectangle, outer: Rectangle) =>
  inner.x >= outer.x && inner.y >= outer.y && rightOf(inner) <= rightOf(outer) && bottomOf(inner) <= bottomOf(outer);

export const isPointInRect = ({ x, y }: Point, rect: Rectangle) => isRectContained({ x, y, width: 0, height: 0 }, rect);

/** Gives the smallest rectangle around all the given ones. Without any rectangles, all its values are 0. */
export function getBoundingRect(rects: readonly Rectangle[] | undefined): Rectangle {
  if (!rects?.length) return { x: 0, y: 0, width: 0, height: 0 };
  // Nothing is spread into arguments here, because a wall can have more cabinets than a call can take.
  const x = rects.reduce((least, rect) => Math.min(least, rect.x), Infinity);
  const y = rects.reduce((least, rect) => Math.min(least, rect.y), Infinity);
  const right = rects.reduce((most, rect) => Math.max(most, rightOf(rect)), -Infinity);
  const bottom = rects.reduce((most, rect) => Math.max(most, bottomOf(rect)), -Infinity);
  return { x, y, width: right - x, height: bottom - y };
}

export const floorRect = ({ x, y, width, height }: Rectangle): Rectangle => ({
  x: Math.floor(x),
  y: Math.floor(y),
  width: Math.floor(width),
  height: Math.floor(height),
});

/** Turns a rectangle that runs backwards the right way round. */
export const upright = ({ x, y, width, height }: Rectangle): Rectangle => ({
  x: Math.min(x, x + width),
  y: Math.min(y, y + height),
  width: Math.abs(width),
  height: Math.abs(height),
});

/**
 * Sorts rectangles in reading order, row by row. A rectangle that hangs a little lower than its neighbour still belongs
 * to the same row.
 */
export function sortRectsInRows<Rect extends Rectangle>(rects: readonly Rect[] | undefined): Rect[] {
  const rows: { y: number; members: Rect[] }[] = [];
  for (const rect of (rects ?? []).toSorted((a, b) => a.y - b.y)) {
    const isBeside = (member: Rect) => member.x >= rightOf(rect) || rect.x >= rightOf(member);
    const row = rows.find(({ y, members }) => rect.y - y <= rect.height / 2 && members.every(isBeside));
    if (row) row.members.push(rect);
    else rows.push({ y: rect.y, members: [rect] });
  }
  return rows.flatMap(({ members }) => members.sort((a, b) => a.x - b.x));
}

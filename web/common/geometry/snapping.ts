import type { Point, Rectangle } from './shapes';

/** The distance at which something snaps, in pixels of the display. Divide it by the zoom to use it on the content. */
export const SNAP_DISTANCE_PX = 6;

export type Axis = keyof Point;

export interface Snap {
  /** The distance by which the moved rectangle has to be shifted. */
  offset: Point;
  /** The position of the guide line for each axis that has snapped. */
  guides: Partial<Point>;
}

/** Gives the positions on an axis at which a rectangle can snap: both its edges and its middle. */
export function getSnapLines(rect: Rectangle, axis: Axis): number[] {
  const length = axis === 'x' ? rect.width : rect.height;
  return [rect[axis], rect[axis] + length, rect[axis] + length / 2];
}

/**
 * Finds the shortest shift on each axis that brings a moving line onto a line of one of the targets. A resize has only
 * one moving line per axis.
 */
export function snapLines(moving: Record<Axis, readonly number[]>, targets: readonly Rectangle[], reach: number): Snap {
  const snap: Snap = { offset: { x: 0, y: 0 }, guides: {} };
  for (const axis of ['x', 'y'] as const) {
    let nearest = Infinity;
    for (const line of targets.flatMap((target) => getSnapLines(target, axis))) {
      for (const own of moving[axis]) {
        const distance = Math.abs(line - own);
        if (distance > reach || distance >= nearest) continue;
        nearest = distance;
        snap.offset[axis] = line - own;
        snap.guides[axis] = line;
      }
    }
  }
  return snap;
}

export const snapRect = (rect: Rectangle, targets: readonly Rectangle[], reach: number) =>
  snapLines({ x: getSnapLines(rect, 'x'), y: getSnapLines(rect, 'y') }, targets, reach);

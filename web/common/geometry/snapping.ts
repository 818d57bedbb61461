import type { Point, Rectangle } from './shapes';

/** On the display. Divide it by the zoom. */
export const SNAP_DISTANCE_PX = 6;

export type Axis = keyof Point;

export interface Snap {
  /** Add it to what is being moved. */
  offset: Point;
  /** Where it has snapped, for the guide lines. */
  guides: Partial<Point>;
}

/** Both edges and the middle. */
export function getSnapLines(rect: Rectangle, axis: Axis): number[] {
  const length = axis === 'x' ? rect.width : rect.height;
  return [rect[axis], rect[axis] + length, rect[axis] + length / 2];
}

/** Draws the nearest of the moving lines of each axis to a line of the targets. A resize moves only one per axis. */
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

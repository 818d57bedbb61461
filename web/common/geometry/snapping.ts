import type { Point, Rectangle } from './shapes';

/** The distance at which something snaps, in pixels of the display. Divide it by the zoom to use it on the content. */
export const SNAP_DISTANCE_PX = 6;

export type Axis = keyof Point;

/** From how far something snaps. It differs between the axes where the content is stretched. */
export type SnapReach = number | Point;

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

/** Which line of the moving rectangle may meet which line of a target, by their places in `getSnapLines`. */
export type SnapPair = readonly [own: number, line: number];

/** A line of a target that is near enough to snap to. */
export interface SnapMatch {
  /** The place of the target in its list. */
  target: number;
  line: number;
  /** The distance that brings the moving line onto this one. */
  shift: number;
}

/** Finds every line within reach, target by target. Without pairs, each moving line may meet any other. */
export function listSnapMatches(
  moving: readonly number[],
  targets: readonly Rectangle[],
  axis: Axis,
  reach: number,
  pairs: readonly SnapPair[] = [0, 1, 2].flatMap((line) => moving.map((_, own) => [own, line] as const)),
): SnapMatch[] {
  const matches: SnapMatch[] = [];
  for (const [target, rect] of targets.entries()) {
    const lines = getSnapLines(rect, axis);
    for (const [own, at] of pairs) {
      const line = lines[at] ?? Number.NaN;
      const shift = line - (moving[own] ?? Number.NaN);
      if (Math.abs(shift) <= reach) matches.push({ target, line, shift });
    }
  }
  return matches;
}

/**
 * Finds the shortest shift on each axis that brings a moving line onto a line of one of the targets. A resize has only
 * one moving line per axis.
 */
export function snapLines(
  moving: Record<Axis, readonly number[]>,
  targets: readonly Rectangle[],
  reach: SnapReach,
): Snap {
  const snap: Snap = { offset: { x: 0, y: 0 }, guides: {} };
  for (const axis of ['x', 'y'] as const) {
    let nearest = Infinity;
    for (const { line, shift } of listSnapMatches(
      moving[axis],
      targets,
      axis,
      typeof reach === 'number' ? reach : reach[axis],
    )) {
      if (Math.abs(shift) >= nearest) continue;
      nearest = Math.abs(shift);
      snap.offset[axis] = shift;
      snap.guides[axis] = line;
    }
  }
  return snap;
}

export const snapRect = (rect: Rectangle, targets: readonly Rectangle[], reach: SnapReach) =>
  snapLines({ x: getSnapLines(rect, 'x'), y: getSnapLines(rect, 'y') }, targets, reach);

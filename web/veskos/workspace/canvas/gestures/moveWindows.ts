import { clamp } from '../../../../common/clamp';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { type Axis, getSnapLines, type SnapReach, snapRect } from '../../../../common/geometry/snapping';
import type { LayerWindowEntry } from '../../../device/geometry/layerWindow';
import { LAYER_WINDOW_BOUNDS } from '../../../foundation/tables/canvasLimits';
import { getGroupRect } from '../view/hitTest';

/** A layer as the gesture found it. */
export interface HeldLayer extends LayerWindowEntry {
  /** Whether the layer may lie partly outside its screen. */
  canRoam: boolean;
  /** The ratio of width to height, when that is locked. */
  lockedRatio?: number;
}

export interface Surroundings {
  bounds: Rectangle;
  snapTargets: readonly Rectangle[];
  snapReach: SnapReach;
}

export interface WindowStep {
  data: LayerWindowEntry[];
  guides: Partial<Point>;
}

export const AXES = ['x', 'y'] as const;
export const LENGTH = { x: 'width', y: 'height' } as const;

/** How much of a layer always stays on its screen. Without that it could not be picked again. */
const KEPT_ON_SCREEN = LAYER_WINDOW_BOUNDS.minw;

/**
 * Moves layers by a drag. All move by the same whole number of pixels, so the first that meets a limit stops them all.
 */
export function moveWindows(layers: readonly HeldLayer[], by: Point, around: Surroundings): WindowStep {
  const group = getGroupRect(layers);
  const snap = snapRect({ ...group, x: group.x + by.x, y: group.y + by.y }, around.snapTargets, around.snapReach);
  const [x = 0, y = 0] = AXES.map((axis) =>
    layers.reduce(
      (step, layer) => limitStep(step, layer, around.bounds, axis),
      Math.round(by[axis] + snap.offset[axis]),
    ),
  );
  return {
    data: layers.map(({ sn, layerId, window }) => ({
      sn,
      layerId,
      window: { ...window, x: window.x + x, y: window.y + y },
    })),
    guides: keepMetGuides(snap.guides, { ...group, x: group.x + x, y: group.y + y }),
  };
}

/**
 * Limits the step of one layer. If the layer is beyond its limit already, it does not jump: it only goes no further.
 */
function limitStep(step: number, { window, canRoam }: HeldLayer, bounds: Rectangle, axis: Axis): number {
  const length = window[LENGTH[axis]];
  const overhang = canRoam ? Math.max(length - KEPT_ON_SCREEN, 0) : 0;
  const least = bounds[axis] - overhang - window[axis];
  const most = bounds[axis] + bounds[LENGTH[axis]] + overhang - length - window[axis];
  return clamp(step, Math.min(least, 0), Math.max(most, 0));
}

/**
 * Leaves out the snapping lines that the rectangle does not meet any more, because a limit or a locked shape has pulled
 * it off.
 */
export function keepMetGuides(guides: Partial<Point>, rect: Rectangle): Partial<Point> {
  const isMet = (axis: Axis) =>
    getSnapLines(rect, axis).some((line) => Math.abs(line - (guides[axis] ?? Infinity)) < 1);
  return Object.fromEntries(AXES.filter(isMet).map((axis) => [axis, guides[axis]]));
}

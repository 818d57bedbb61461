import { clampToRange } from '../../../../common/clamp';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { type Axis, snapLines } from '../../../../common/geometry/snapping';
import { LAYER_WINDOW_BOUNDS } from '../../../foundation/tables/canvasLimits';
import { getGroupRect, getHandlePoint, type Handle } from '../view/hitTest';
import { mapRect, roundEdges } from '../view/windowPlacement';
import { AXES, type HeldLayer, keepMetGuides, LENGTH, type Surroundings, type WindowStep } from './moveWindows';

const { minw, minh, maxw, maxh } = LAYER_WINDOW_BOUNDS;
const LENGTH_LIMITS = { x: { min: minw, max: maxw }, y: { min: minh, max: maxh } };

interface Range {
  min: number;
  max: number;
}

/**
 * Resizes layers by a handle. The frame around them follows the handle, and each layer keeps its share of the frame.
 */
export function resizeWindows(
  layers: readonly HeldLayer[],
  handle: Handle,
  by: Point,
  around: Surroundings,
): WindowStep {
  const group = getGroupRect(layers);
  const grip = getHandlePoint(group, handle);
  const moving = (axis: Axis) => (handle[axis] ? [grip[axis] + by[axis]] : []);
  const snap = snapLines({ x: moving('x'), y: moving('y') }, around.snapTargets, around.snapReach);

  const wish = (axis: Axis) => 1 + (handle[axis] * (by[axis] + snap.offset[axis])) / group[LENGTH[axis]];
  const range = (axis: Axis) => getFactorRange(layers, group, handle, around.bounds, axis);
  const factor = { x: clampToRange(wish('x'), range('x')), y: clampToRange(wish('y'), range('y')) };

  if (layers.some(({ lockedRatio }) => lockedRatio)) {
    // A single layer returns to its exact ratio, which rounding would wear away. Several layers keep the shapes that
    // they have.
    const exact = layers.length === 1 ? layers[0]?.lockedRatio : undefined;
    const yPerX = exact ? group.width / group.height / exact : 1;
    const [across, down] = [range('x'), range('y')];
    const wishes = AXES.filter((axis) => handle[axis]).map((axis) => (axis === 'x' ? wish('x') : wish('y') / yPerX));
    const both = { min: Math.max(across.min, down.min / yPerX), max: Math.min(across.max, down.max / yPerX) };
    factor.x = clampToRange(Math.max(...wishes), both);
    factor.y = factor.x * yPerX;
  }

  const [width, height] = [Math.round(group.width * factor.x), Math.round(group.height * factor.y)];
  const x = handle.x < 0 ? group.x + group.width - width : group.x;
  const y = handle.y < 0 ? group.y + group.height - height : group.y;
  const to = { x, y, width, height };
  return {
    data: layers.map(({ sn, layerId, window }) => {
      const mapped = roundEdges(mapRect({ from: group, to }, window));
      // Another console may have made a layer smaller than that, and it must not jump to the least size.
      const [leastWidth, leastHeight] = [Math.min(minw, window.width), Math.min(minh, window.height)];
      return {
        sn,
        layerId,
        window: {
          ...mapped,
          width: Math.max(mapped.width, leastWidth),
          height: Math.max(mapped.height, leastHeight),
        },
      };
    }),
    guides: keepMetGuides(snap.guides, to),
  };
}

/**
 * Gives the factors by which the frame may grow or shrink. They always include 1, so that a layer that is beyond a
 * limit already does not jump.
 */
function getFactorRange(
  layers: readonly HeldLayer[],
  group: Rectangle,
  handle: Handle,
  bounds: Rectangle,
  axis: Axis,
): Range {
  const isBackwards = handle[axis] < 0;
  const endOf = (rect: Rectangle) => rect[axis] + rect[LENGTH[axis]];
  /** Gives the distance from the edge of the frame that stays to the far edge of a rectangle. */
  const reachOf = (rect: Rectangle) => (isBackwards ? endOf(group) - rect[axis] : endOf(rect) - group[axis]);
  const { min, max } = LENGTH_LIMITS[axis];
  const range = { min: 0, max: Infinity };
  for (const { window, canRoam } of layers) {
    range.min = Math.max(range.min, min / window[LENGTH[axis]]);
    range.max = Math.min(range.max, max / window[LENGTH[axis]], canRoam ? Infinity : reachOf(bounds) / reachOf(window));
  }
  return { min: Math.min(range.min, 1), max: Math.max(range.max, 1) };
}

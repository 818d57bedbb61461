import type { Rectangle } from '../../../../common/geometry/shapes';
import { LAYER_WINDOW_BOUNDS } from '../../../../veskos/foundation/tables/canvasLimits';
import type { PositionLimits } from '../../../canvas/box/boxLimits';

/** A layer where it lies on its screen. */
export interface PlacedLayer {
  window: Rectangle;
  mayLeaveScreen: boolean;
}

/** How much of a layer must stay on its screen. It could not be picked again otherwise. */
const KEPT_ON_SCREEN = LAYER_WINDOW_BOUNDS.minw;

function getRange(start: number, length: number, room: number, mayLeave: boolean): [min: number, max: number] {
  const overhang = mayLeave ? Math.max(length - KEPT_ON_SCREEN, 0) : 0;
  // A layer that is already beyond its limit does not jump, but goes no further.
  return [Math.min(-overhang, start), Math.max(room + overhang - length, start)];
}

/** Limits a move. All selected layers move by the same way, so the first that meets an edge stops all. */
export function limitMove(held: Rectangle, group: readonly PlacedLayer[], screen: Rectangle): Required<PositionLimits> {
  const limits = { minx: -Infinity, maxx: Infinity, miny: -Infinity, maxy: Infinity };
  for (const { window, mayLeaveScreen } of group) {
    const [left, right] = getRange(window.x - screen.x, window.width, screen.width, mayLeaveScreen);
    const [top, bottom] = getRange(window.y - screen.y, window.height, screen.height, mayLeaveScreen);
    const [byX, byY] = [held.x - window.x, held.y - window.y];
    limits.minx = Math.max(limits.minx, left + byX);
    limits.maxx = Math.min(limits.maxx, right + byX);
    limits.miny = Math.max(limits.miny, top + byY);
    limits.maxy = Math.min(limits.maxy, bottom + byY);
  }
  return limits;
}

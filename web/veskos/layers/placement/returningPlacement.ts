import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { type LayerRef, refTo } from '../actions/layerRefs';
import type { Placement } from './placeLayers';

/**
 * The place of each layer before the tool placed it, counted from the corner of its screen, and the place where it
 * went.
 */
const remembered = new WeakMap<LayerRef, { before: Rectangle; placed: Rectangle }>();

/**
 * Makes a placement that can be taken back by the same tool. A layer that is still where the placement has put it
 * returns to its old place. One that has moved is placed anew.
 */
export const returningPlacement =
  (place: Placement): Placement =>
  (layer, around, screen) => {
    const { window } = layer;
    const { x, y } = screen.mosaic.window;
    const ref = refTo(layer);
    const known = remembered.get(ref);
    if (known && isEqual(known.placed, window)) {
      // A layer that the operator brings to the same place later has not come there by this placement.
      remembered.delete(ref);
      return { ...known.before, x: known.before.x + x, y: known.before.y + y };
    }
    const placed = place(layer, around, screen);
    if (placed && !isEqual(placed, window)) {
      remembered.set(ref, { before: { ...window, x: window.x - x, y: window.y - y }, placed });
    }
    return placed;
  };

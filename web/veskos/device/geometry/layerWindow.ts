import { bottomOf, rightOf } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import { getCoveredOutputs, getLayersBoundingBox, type PlacedOutput } from './outputGeometry';

/**
 * A layer's new rectangle, as a request has it: in pixels of the device, where `x` and `y` include the position of the
 * screen's own window.
 */
export interface LayerWindowEntry {
  layerId: number;
  sn: string;
  window: Rectangle;
}

/** Gives the window that fills all outputs on which a window lies. Gives nothing when it lies on none. */
export function getCoveredOutputsWindow(
  window: Rectangle,
  outputs: readonly PlacedOutput[] | undefined,
): Rectangle | undefined {
  const covered = getCoveredOutputs(window, outputs);
  return covered.length > 0 ? getLayersBoundingBox(covered) : undefined;
}

/**
 * Moves a window that sticks out on the right or at the bottom back into the screen. A window that is too large for the
 * screen also shrinks and keeps its shape. A window that sticks out on the left or at the top stays there.
 */
export function fitWindowIntoScreen(screen: Rectangle, window: Rectangle): Rectangle {
  const width = Math.floor(window.width);
  const height = Math.floor(window.height);
  const x = window.x + width > rightOf(screen) ? Math.max(rightOf(screen) - width, screen.x) : window.x;
  const y = window.y + height > bottomOf(screen) ? Math.max(bottomOf(screen) - height, screen.y) : window.y;
  const isTooWide = x + width > rightOf(screen);
  const isTooHigh = y + height > bottomOf(screen);
  if (!isTooWide && !isTooHigh) return { x, y, width, height };

  const { minw, minh } = CANVAS_LIMITS;
  const fittedHeight = Math.max(Math.floor((screen.width * window.height) / window.width), minh);
  const fittedWidth = Math.max(Math.floor((screen.height * window.width) / window.height), minw);
  return isTooWide && (!isTooHigh || width / screen.width > height / screen.height)
    ? { x, y, width: screen.width, height: fittedHeight }
    : { x, y, width: fittedWidth, height: screen.height };
}

import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import { getSourceLayerSize } from '../geometry/sourceLayerSize';
import { getCentredCorner } from './alignWindow';
import { getCoveredBounds, type PlacementScreen } from './placementScreen';

const { minw, minh, maxx, maxy } = LAYER_WINDOW_BOUNDS;

const toLayerSize = (width: number, height: number): Size => ({
  width: Math.max(Math.floor(width), minw),
  height: Math.max(Math.floor(height), minh),
});

/**
 * Gives a layer the size of its source, so that each pixel of the source fills one pixel of the screen. The top left
 * corner stays where it is, unless the window would leave the canvas.
 */
export function getPointToPointWindow({ x, y }: Rectangle, source: Size, screen: Size): Rectangle {
  const size = toLayerSize(source.width, source.height);
  return {
    x: Math.min(x, Math.floor((maxx + screen.width) / 2 - size.width)),
    y: Math.min(y, Math.floor((maxy + screen.height) / 2 - size.height)),
    ...size,
  };
}

/**
 * Gives a window the size that a new layer with this source would have, in the middle of the outputs on which the
 * window lies.
 */
export function getResetWindow(window: Rectangle, source: Size, screen: PlacementScreen): Rectangle {
  const { layerW, layerH } = getSourceLayerSize(source);
  const size = toLayerSize(layerW, layerH);
  return { ...getCentredCorner(size, getCoveredBounds(window, screen.outputs) ?? screen.window), ...size };
}

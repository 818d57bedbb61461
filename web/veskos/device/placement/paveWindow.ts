import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { LayerPavingType } from '../../foundation/enums/layer';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { getCoveredBounds, type PlacementScreen } from './placementScreen';

interface Paving {
  type: LayerPavingType;
  /** The width divided by the height, for a layer whose shape is locked. */
  lockedRatio?: number;
  /** The margin of the screen's custom layout. */
  margin?: LayerTemplate['margin'];
}

/**
 * Stretches a window across its screen. On an LED screen it is stretched across the sub-screens on which it lies, or
 * else across all cabinets.
 */
export function paveWindow(window: Rectangle, screen: PlacementScreen, { type, lockedRatio, margin }: Paving) {
  const lit = screen.cabinets.length > 0 ? getBoundingRect(screen.cabinets) : screen.window;
  const area = getCoveredBounds(window, screen.subScreens) ?? lit;
  const start = screen.isLed ? area : window;
  if (type === LayerPavingType.horizontal) {
    const height = lockedRatio ? Math.round(area.width / lockedRatio) : window.height;
    return { x: area.x, y: start.y, width: area.width, height };
  }
  if (type === LayerPavingType.vertical) {
    const width = lockedRatio ? Math.round(area.height * lockedRatio) : window.width;
    return { x: start.x, y: area.y, width, height: area.height };
  }
  if (!margin) return area;
  const inside = insideMargin(screen.window, margin);
  // The margins may be from a time when the screen was larger.
  const hasRoom = inside.width >= LAYER_WINDOW_BOUNDS.minw && inside.height >= LAYER_WINDOW_BOUNDS.minh;
  return hasRoom ? inside : screen.window;
}

export const insideMargin = ({ x, y, width, height }: Rectangle, margin: LayerTemplate['margin']): Rectangle => ({
  x: x + margin.left,
  y: y + margin.top,
  width: width - margin.left - margin.right,
  height: height - margin.top - margin.bottom,
});

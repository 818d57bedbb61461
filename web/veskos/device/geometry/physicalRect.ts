import type { Rectangle } from '../../../common/geometry/shapes';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import type { PhysicalSize } from '../../foundation/types/screenRecord';

type Scaling = Pick<PhysicalSize, 'enable' | 'scale'> | undefined;

/**
 * Converts a rectangle from pixels to the screen's physical units. The edges are rounded, not the sizes, so neighbours
 * still meet.
 */
export function toPhysicalRect(rect: Rectangle, size: Scaling): Rectangle {
  if (!size?.enable) return rect;
  const across = (pixels: number) => Math.round(pixels * size.scale.width);
  const down = (pixels: number) => Math.round(pixels * size.scale.height);
  const [x, y] = [across(rect.x), down(rect.y)];
  return { x, y, width: across(rect.x + rect.width) - x, height: down(rect.y + rect.height) - y };
}

/** Converts a window from the screen's physical units back to pixels. It is never smaller than a layer may be. */
export function toUnscaledWindow(rect: Rectangle, size: Scaling): Rectangle {
  if (!size?.enable) return rect;
  const { width, height } = size.scale;
  return {
    x: Math.round(rect.x / width),
    y: Math.round(rect.y / height),
    width: Math.max(Math.round(rect.width / width), LAYER_WINDOW_BOUNDS.minw),
    height: Math.max(Math.round(rect.height / height), LAYER_WINDOW_BOUNDS.minh),
  };
}

import { clamp, clampToRange } from '../clamp';
import type { Point, Rectangle, Size } from './shapes';

/** Where content lies in the element that shows it: view = content * scale + (x, y). */
export interface Viewport extends Point {
  scale: number;
}

export const MIN_SCALE = 0.002;
export const MAX_SCALE = 8;
/** The margin around content that is fitted into a view, both sides together. */
const FIT_MARGIN_PX = 80;
const MIN_FIT_SIZE_PX = 80;

export const ZOOM_STEP = 1.25;

const clampScale = (scale: number) => clamp(scale, MIN_SCALE, MAX_SCALE);

export const toContentPoint = ({ x, y, scale }: Viewport, point: Point): Point => ({
  x: (point.x - x) / scale,
  y: (point.y - y) / scale,
});

export const toViewRect = ({ x, y, scale }: Viewport, rect: Rectangle): Rectangle => ({
  x: rect.x * scale + x,
  y: rect.y * scale + y,
  width: rect.width * scale,
  height: rect.height * scale,
});

/**
 * Gives the scale at which all of the content fits into the view. It is cut to three decimals, so that the content
 * never grows over the margin.
 */
export function getResponsiveScale(content: Size, view: Size): number {
  const room = (length: number) => Math.max(length - FIT_MARGIN_PX, MIN_FIT_SIZE_PX);
  const scale = Math.min(room(view.width) / content.width, room(view.height) / content.height);
  return clampScale(Math.trunc(scale * 1000) / 1000);
}

/** Shows all of the content, in the middle of the view. */
export function fitViewport(content: Rectangle, view: Size): Viewport {
  const scale = getResponsiveScale(content, view);
  return {
    scale,
    x: view.width / 2 - (content.x + content.width / 2) * scale,
    y: view.height / 2 - (content.y + content.height / 2) * scale,
  };
}

/** Zooms about a point of the view. The content under this point stays there. */
export function zoomViewport(
  viewport: Viewport,
  factor: number,
  about: Point,
  scales = { min: MIN_SCALE, max: MAX_SCALE },
): Viewport {
  const scale = clampToRange(viewport.scale * factor, scales);
  const fixed = toContentPoint(viewport, about);
  return { scale, x: about.x - fixed.x * scale, y: about.y - fixed.y * scale };
}

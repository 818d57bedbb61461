// The way between three kinds of coordinates: a screen's device pixels, the frames of the layout, and the pixels of the
// view.
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { SNAP_DISTANCE_PX } from '../../../../common/geometry/snapping';
import { fitViewport, toViewRect, type Viewport } from '../../../../common/geometry/viewport';
import type { ViewWindow } from '../scene/canvasScene';
import { GAP_PX } from '../scene/layoutScreens';

/** Maps one rectangle, and all around it, onto another. */
export interface Mapping {
  from: Rectangle;
  to: Rectangle;
}

export const getMappingScale = ({ from, to }: Mapping): Point => ({
  x: to.width / from.width,
  y: to.height / from.height,
});

/** Gives from how far layers snap, in device pixels. On the display that is equally far across and down. */
export function getSnapReach(mapping: Mapping): Point {
  const { x, y } = getMappingScale(mapping);
  return { x: SNAP_DISTANCE_PX / x, y: SNAP_DISTANCE_PX / y };
}

export function mapRect(mapping: Mapping, { x, y, width, height }: Rectangle): Rectangle {
  const { from, to } = mapping;
  const scale = getMappingScale(mapping);
  return {
    x: to.x + (x - from.x) * scale.x,
    y: to.y + (y - from.y) * scale.y,
    width: width * scale.x,
    height: height * scale.y,
  };
}

export function unmapPoint({ from, to }: Mapping, point: Point): Point {
  const { x, y } = mapRect({ from: to, to: from }, { ...point, width: 0, height: 0 });
  return { x, y };
}

/** Rounds a rectangle to whole pixels. The edges are rounded, not the sizes, so neighbours still meet. */
export function roundEdges({ x, y, width, height }: Rectangle): Rectangle {
  const [left, top] = [Math.round(x), Math.round(y)];
  return { x: left, y: top, width: Math.round(x + width) - left, height: Math.round(y + height) - top };
}

/** Gives the pixels of the display that a rectangle of the view takes. */
export const toDisplayPixels = ({ x, y, width, height }: Rectangle, resolution: number): Rectangle =>
  roundEdges({ x: x * resolution, y: y * resolution, width: width * resolution, height: height * resolution });

export const getGapBefore = ({ row, column }: ViewWindow): Point => ({ x: column * GAP_PX.x, y: row * GAP_PX.y });

/** Maps the device pixels of a window to the view. */
export function placeWindow(window: ViewWindow, { x, y, scale }: Viewport): Mapping {
  const gap = getGapBefore(window);
  const to = roundEdges(toViewRect({ x: x + gap.x, y: y + gap.y, scale }, window.frame));
  return { from: window.bounds, to: { ...to, width: Math.max(to.width, 1), height: Math.max(to.height, 1) } };
}

/**
 * Gives the zoom and pan that show these parts of windows as large as they can be. Each part is in its device pixels.
 */
export function fitWindows(parts: readonly { window: ViewWindow; part: Rectangle }[], view: Size): Viewport {
  const content = getBoundingRect(
    parts.map(({ window, part }) => mapRect({ from: window.bounds, to: window.frame }, part)),
  );
  const gaps = getBoundingRect(parts.map(({ window }) => ({ ...getGapBefore(window), width: 0, height: 0 })));
  const { x, y, scale } = fitViewport(content, { width: view.width - gaps.width, height: view.height - gaps.height });
  return { x: x - gaps.x, y: y - gaps.y, scale };
}

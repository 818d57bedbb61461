import { bottomOf, rightOf } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';

/**
 * Where an output's frame and its crop start once they are turned clockwise about the crop's centre. The angle is in
 * degrees. The sizes are handed back as they were given.
 */
export function getRotatedOutputGeometry(
  { angle, x, y, width, height }: Rectangle & { angle: number },
  crop: Rectangle,
): { pos: Rectangle; crop: Rectangle } {
  const frame = { x, y, width, height };
  const degrees = ((angle % 360) + 360) % 360;
  if (degrees === 0) return { pos: frame, crop };

  const visible = { ...crop, x: x + crop.x, y: y + crop.y };
  const centre = { x: visible.x + crop.width / 2, y: visible.y + crop.height / 2 };
  const frameStart = turn(leadingCorner(frame, degrees), centre, degrees);
  const cropStart = turn(leadingCorner(visible, degrees), centre, degrees);
  return {
    pos: { ...frame, x: round(frameStart.x), y: round(frameStart.y) },
    crop: { ...crop, x: round(cropStart.x - frameStart.x), y: round(cropStart.y - frameStart.y) },
  };
}

/** The corner that the turn brings to the top left. */
const leadingCorner = (rect: Rectangle, degrees: number): Point => ({
  x: degrees === 180 || degrees === 270 ? rightOf(rect) : rect.x,
  y: degrees === 90 || degrees === 180 ? bottomOf(rect) : rect.y,
});

function turn(point: Point, centre: Point, degrees: number): Point {
  // Quarter turns are kept exact, or half pixels would round up or down by chance.
  const exact = (value: number) => (degrees % 90 === 0 ? Math.round(value) : value);
  const cos = exact(Math.cos((degrees * Math.PI) / 180));
  const sin = exact(Math.sin((degrees * Math.PI) / 180));
  const [dx, dy] = [point.x - centre.x, point.y - centre.y];
  return { x: centre.x + dx * cos - dy * sin, y: centre.y + dx * sin + dy * cos };
}

/** Never -0. */
const round = (value: number) => Math.round(value) || 0;

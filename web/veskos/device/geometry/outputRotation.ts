import { bottomOf, rightOf } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';

/**
 * Turns an output clockwise about the centre of its crop, by an angle in degrees. Gives the new top left corners of the
 * output and its crop. Their sizes are handed back unchanged.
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

/** Gives the corner that becomes the top left one after the turn. */
const leadingCorner = (rect: Rectangle, degrees: number): Point => ({
  x: degrees === 180 || degrees === 270 ? rightOf(rect) : rect.x,
  y: degrees === 90 || degrees === 180 ? bottomOf(rect) : rect.y,
});

function turn(point: Point, centre: Point, degrees: number): Point {
  // Rounds a corner after quarter turns only. Half pixels would otherwise go up or down by chance.
  const exact = (value: number) => (degrees % 90 === 0 ? Math.round(value) : value);
  const cos = exact(Math.cos((degrees * Math.PI) / 180));
  const sin = exact(Math.sin((degrees * Math.PI) / 180));
  const [dx, dy] = [point.x - centre.x, point.y - centre.y];
  return { x: centre.x + dx * cos - dy * sin, y: centre.y + dx * sin + dy * cos };
}

/** Rounds a number, but never gives -0. */
const round = (value: number) => Math.round(value) || 0;

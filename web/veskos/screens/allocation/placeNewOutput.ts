import { bottomOf, isPointInRect, isRectIntersecting, rightOf } from '../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listFreeCells } from '../editor/quickGrid';

/**
 * Gives the corner of a connector that is dropped at this point. It takes a free cell of the grid, or joins the nearest
 * output edge to edge; only a drop far from all stays where it is. Without a point it takes the next place in line.
 */
export function placeNewOutput(mosaic: ScreenRecord['mosaic'], size: Size, point?: Point): Point {
  const taken = mosaic.outputs.map(getOutputVisibleRect);
  const cell = listFreeCells(mosaic).find((one) => !point || isPointInRect(point, one));
  if (cell) return { x: cell.x, y: cell.y };
  if (taken.length === 0) return { x: 0, y: 0 };
  if (!point) return { x: rightOf(mosaic.window), y: mosaic.window.y };

  const wish = { x: point.x - size.width / 2, y: point.y - size.height / 2 };
  const isFree = (corner: Point) => !taken.some((rect) => isRectIntersecting(rect, { ...corner, ...size }));
  const distance = ({ x, y }: Point) => Math.hypot((x - wish.x) / size.width, (y - wish.y) / size.height);
  const [nearest] = taken
    .flatMap((rect) => listPlacesBeside(rect, size))
    .filter(isFree)
    .sort((a, b) => distance(a) - distance(b));
  return nearest && (!isFree(wish) || isPointInRect(point, { ...nearest, ...size })) ? nearest : wish;
}

const listPlacesBeside = (rect: Rectangle, { width, height }: Size): Point[] => [
  { x: rightOf(rect), y: rect.y },
  { x: rect.x, y: bottomOf(rect) },
  { x: rect.x - width, y: rect.y },
  { x: rect.x, y: rect.y - height },
];

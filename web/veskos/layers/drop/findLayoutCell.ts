import { isPointInRect } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { getTemplateCells } from '../../device/placement/templateCells';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { layerLayouts } from '../layouts/layoutLibrary';
import { getShareWindow } from '../placement/placeLayers';

/** Finds the cell at a point, in the layout that divides a device's share of the screen. */
export function findLayoutCell(sn: string, screen: ScreenRecord, point: Point): Rectangle | undefined {
  const layout = layerLayouts.findApplied(sn, screen);
  if (!layout) return undefined;
  const { joined, plain } = getTemplateCells(layout, getShareWindow(screen, sn));
  // A point on the line between two cells belongs to the one that begins there.
  const cell = [...joined, ...plain].find((rect) => isPointInRect({ x: point.x + 0.5, y: point.y + 0.5 }, rect));
  return cell && { x: cell.x, y: cell.y, width: cell.width, height: cell.height };
}

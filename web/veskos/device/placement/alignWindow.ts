import { bottomOf, rightOf } from '../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { LayerAlignType } from '../../foundation/enums/layer';
import { getCoveredBounds, type PlacementScreen } from './placementScreen';

/**
 * Aligns the window of a layer to its screen, or to the sub-screens on which the window lies. When several layers are
 * centred vertically, all of them get the position that centres the first one. `first` is the size of that layer.
 */
export function alignWindow(window: Rectangle, screen: PlacementScreen, type: LayerAlignType, first: Size): Rectangle {
  const area = getCoveredBounds(window, screen.subScreens) ?? screen.window;
  const centred = getCentredCorner(first, area);
  const corners: Record<LayerAlignType, Partial<Point>> = {
    [LayerAlignType.alignLeft]: { x: area.x },
    [LayerAlignType.alignRight]: { x: rightOf(area) - window.width },
    [LayerAlignType.alignTop]: { y: area.y },
    [LayerAlignType.alignBottom]: { y: bottomOf(area) - window.height },
    [LayerAlignType.alignHorCenter]: { x: area.x + Math.floor((area.width - window.width) / 2) },
    [LayerAlignType.alignVerticalCenter]: { y: centred.y },
    [LayerAlignType.alignCenter]: centred,
  };
  return { ...window, ...corners[type] };
}

export const getCentredCorner = ({ width, height }: Size, area: Rectangle): Point => ({
  x: Math.round(area.x + (area.width - width) / 2),
  y: Math.round(area.y + (area.height - height) / 2),
});

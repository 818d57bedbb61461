import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { getCoveredBounds, type PlacementScreen } from './placementScreen';
import { getTemplateCells } from './templateCells';

/** A window that lies on no canvas takes the first. */
export const getCanvasFillWindow = (window: Rectangle, { canvases }: PlacementScreen) =>
  getCoveredBounds(window, canvases) ?? canvases[0];

/** A window that lies on no cabinet takes the whole screen. */
export const getCabinetFillWindow = (window: Rectangle, screen: PlacementScreen) =>
  getCoveredBounds(window, screen.cabinets) ?? screen.window;

/** Joined cells come before plain ones. A window that lies on no cell takes the whole screen. */
export function snapLayerToTemplateCell(window: Rectangle, screen: Rectangle, template: LayerTemplate): Rectangle {
  const { joined, plain } = getTemplateCells(template, screen);
  return getCoveredBounds(window, joined) ?? getCoveredBounds(window, plain) ?? screen;
}

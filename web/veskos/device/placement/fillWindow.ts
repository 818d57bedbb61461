import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { getCoveredBounds, type PlacementScreen } from './placementScreen';
import { getTemplateCells } from './templateCells';

/** Gives the area of the canvases on which a window lies. A window that lies on no canvas gets the first one. */
export const getCanvasFillWindow = (window: Rectangle, { canvases }: PlacementScreen) =>
  getCoveredBounds(window, canvases) ?? canvases[0];

/** Gives the area of the cabinets on which a window lies. A window that lies on no cabinet gets the whole screen. */
export const getCabinetFillWindow = (window: Rectangle, screen: PlacementScreen) =>
  getCoveredBounds(window, screen.cabinets) ?? screen.window;

/**
 * Gives the area of the layout's cells on which a window lies. Joined cells come before plain ones, and a window that
 * lies on no cell gets the whole screen.
 */
export function snapLayerToTemplateCell(window: Rectangle, screen: Rectangle, template: LayerTemplate): Rectangle {
  const { joined, plain } = getTemplateCells(template, screen);
  return getCoveredBounds(window, joined) ?? getCoveredBounds(window, plain) ?? screen;
}

/*
 * Holds the placement rules for multiviewer windows. One function checks windows already written
 * to the layer records and refuses the first that breaks a rule; the other works out a window from
 * a grid template without touching any state.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import { LayerTypeBit } from '../../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerTemplate, TemplateCell } from '../../../web/veskos/foundation/types/layerTemplate';
import { refuse } from '../Refusal';
import { getScreenOfLayer, listLayers } from './findLayers';
import { overlaps } from './layerWindows';
import type { LayerHost } from './sections';

const LEAST_SIDE = 64;

/** Refuses windows of a multiviewer that are too small, leave their screen or lie over each other. */
export function requireFreeWindows(device: LayerHost, layers: readonly LayerRecord[]): void {
  for (const layer of layers) {
    if (layer.layerIdObj.type !== LayerTypeBit.mvr) continue;
    const { window, layerId } = layer;
    const screen = getScreenOfLayer(device, layer);
    const { x, y, width, height } = screen.mosaic.window;
    if (window.width < LEAST_SIDE || window.height < LEAST_SIDE) refuse(`window ${layerId} is too small`);
    const isInside =
      window.x >= x && window.y >= y && window.x + window.width <= x + width && window.y + window.height <= y + height;
    if (!isInside) refuse(`window ${layerId} leaves its screen`);
    // All other layers of the screen count, whatever their region, with the windows they have at
    // this moment.
    const others = listLayers(device, screen.screenId).filter((other) => other.layerId !== layerId);
    if (others.some((other) => overlaps(other.window, window))) refuse(`window ${layerId} lies over another`);
  }
}

/** Where the cells of a layout lie on a multiviewer. Unlike layers, its windows keep a gap between them. */
export function toMultiviewerWindow({ layout, margin, cellGap }: LayerTemplate, cell: TemplateCell, screen: Rectangle) {
  if (!('row' in cell)) return undefined;
  const { row = 1, column = 1 } = layout[0] ?? {};
  // Gives the start of a cell, counting one gap more than the length so that the last cell also
  // ends in a gap. For 1920 pixels, 2 columns and a gap of 10, the lines lie at 0, 965 and 1930;
  // taking off the gap leaves two cells 955 wide, the second ending at 1920. Rounding lines
  // instead of widths keeps the gap exact.
  const line = (at: number, count: number, from: number, length: number) =>
    Math.round(from + (at * (length + cellGap)) / count);
  const left = (at: number) => line(at, column, screen.x + margin.left, screen.width - margin.left - margin.right);
  const top = (at: number) => line(at, row, screen.y + margin.top, screen.height - margin.top - margin.bottom);
  const [x, y] = [left(cell.column), top(cell.row)];
  return {
    x,
    y,
    width: left(cell.column + cell.columnSpan) - cellGap - x,
    height: top(cell.row + cell.rowSpan) - cellGap - y,
  };
}

import type { Rectangle } from '../../../web/common/geometry/shapes';
import { EditTargetKind, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { LayerScaleMode } from '../../../web/veskos/foundation/enums/layer';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerTemplate, TemplateCell } from '../../../web/veskos/foundation/types/layerTemplate';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { addLayer } from './addLayer';
import { isStacked, listLayers } from './findLayers';
import { overlaps, setLayerWindow } from './layerWindows';
import { removeLayers } from './regionLayers';
import type { LayerHost } from './sections';

/**
 * Puts the region's layers into the cells in the order of their serials, and an empty layer into each cell left over.
 * Locked layers and those without a cell stay where they are, except on a multiviewer, whose windows may not overlap.
 * Gives the layers in the cells.
 */
export function applyTemplate(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  template: LayerTemplate,
): LayerRecord[] {
  const windows = listCellWindows(template, screen.mosaic.window);
  const movable = listLayers(device, screen.screenId, region)
    .filter((layer) => isStacked(layer) && !layer.isLock)
    .sort((a, b) => a.serial - b.serial);
  if (template.templateIdObj.moduleType === EditTargetKind.MVR) removeLayers(device, movable.slice(windows.length));

  return windows.map((window, place) => {
    const layer = movable[place] ?? addLayer(device, screen, region, { window });
    layer.scale.mode = LayerScaleMode.custom;
    setLayerWindow(device, layer, window);
    return layer;
  });
}

/** In reading order. The arithmetic is that by which the editor snaps a layer into a cell. */
function listCellWindows({ layout, cells, combinationData, margin }: LayerTemplate, screen: Rectangle): Rectangle[] {
  const { row: rows = 1, column: columns = 1 } = layout[0] ?? {};
  const unitWidth = Math.ceil((screen.width - margin.left - margin.right) / columns);
  const unitHeight = Math.ceil((screen.height - margin.top - margin.bottom) / rows);

  const toWindow = (cell: TemplateCell): Rectangle =>
    'row' in cell
      ? {
          x: screen.x + margin.left + cell.column * unitWidth,
          y: screen.y + margin.top + cell.row * unitHeight,
          width: cell.columnSpan * unitWidth,
          height: cell.rowSpan * unitHeight,
        }
      : {
          x: screen.x + cell.xCoefficient,
          y: screen.y + cell.yCoefficient,
          width: cell.widthCoefficient,
          height: cell.heightCoefficient,
        };

  const joined = combinationData.map(toWindow);
  const plain = (cells.length > 0 ? cells : listGridCells(rows, columns)).map(toWindow);
  const uncovered = plain.filter((window) => !joined.some((cover) => overlaps(cover, window)));
  return [...joined, ...uncovered].sort((a, b) => a.y - b.y || a.x - b.x);
}

const listGridCells = (rows: number, columns: number): TemplateCell[] =>
  Array.from({ length: rows * columns }, (_, place) => ({
    row: Math.floor(place / columns),
    column: place % columns,
    rowSpan: 1,
    columnSpan: 1,
  }));

import type { Rectangle } from '../../../web/common/geometry/shapes';
import { EditTargetKind, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { LayerScaleMode } from '../../../web/veskos/foundation/enums/layer';
import type { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerTemplate, TemplateCell } from '../../../web/veskos/foundation/types/layerTemplate';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { addLayer } from './addLayer';
import { isStacked, listLayers } from './findLayers';
import { overlaps, setLayerWindow } from './layerWindows';
import { toMultiviewerWindow } from './multiviewerWindows';
import { removeLayers } from './regionLayers';
import type { LayerHost } from './sections';

/**
 * Puts the region's layers into the cells in the order of their serials, and an empty layer into each cell left over.
 * Locked layers and those without a cell stay where they are, except on a multiviewer, whose windows may not overlap.
 * There a cell can be meant for one kind of source, and takes no window with another.
 * Gives the layers in the cells.
 */
export function applyTemplate(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  template: LayerTemplate,
): LayerRecord[] {
  const isMultiviewer = template.templateIdObj.moduleType === EditTargetKind.MVR;
  const places = listPlaces(template, screen.mosaic.window);
  const movable = listLayers(device, screen.screenId, region)
    .filter((layer) => isStacked(layer) && !layer.isLock)
    .sort((a, b) => a.serial - b.serial);
  const chosen = places.map(({ sourceType }) => {
    const at = sourceType ? movable.findIndex(({ source }) => source.primary.sourceType === sourceType) : 0;
    return at < 0 ? undefined : movable.splice(at, 1)[0];
  });
  if (isMultiviewer) removeLayers(device, movable);

  return places.map(({ window }, place) => {
    const layer = chosen[place] ?? addLayer(device, screen, region, { window });
    layer.scale.mode = LayerScaleMode.custom;
    setLayerWindow(device, layer, window);
    return layer;
  });
}

interface Place {
  window: Rectangle;
  sourceType?: LayerSourceType;
}

/** The cells of a template in reading order, computed as in the editor that snaps a layer into a cell. */
function listPlaces(template: LayerTemplate, screen: Rectangle): Place[] {
  const { layout, cells, combinationData, margin, templateIdObj } = template;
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

  const isMultiviewer = templateIdObj.moduleType === EditTargetKind.MVR;
  const toPlace = (cell: TemplateCell): Place => ({
    window: (isMultiviewer && toMultiviewerWindow(template, cell, screen)) || toWindow(cell),
    sourceType: isMultiviewer ? cell.sourceType : undefined,
  });
  const joined = combinationData.map(toPlace);
  const plain = (cells.length > 0 ? cells : listGridCells(rows, columns)).map(toPlace);
  const uncovered = plain.filter(({ window }) => !joined.some((cover) => overlaps(cover.window, window)));
  return [...joined, ...uncovered].sort((a, b) => a.window.y - b.window.y || a.window.x - b.window.x);
}

const listGridCells = (rows: number, columns: number): TemplateCell[] =>
  Array.from({ length: rows * columns }, (_, place) => ({
    row: Math.floor(place / columns),
    column: place % columns,
    rowSpan: 1,
    columnSpan: 1,
  }));

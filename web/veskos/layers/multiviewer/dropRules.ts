// The rules for a source that is dropped on a multiviewer: whether it replaces another one, and where a new window
// goes.
import { isPointInRect, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { listMvrTemplateWindows } from '../../device/geometry/mvrTemplateLayout';
import { getSizeOrDefault } from '../../device/geometry/sourceLayerSize';
import type { SourceItem } from '../../device/sources/sourceItems';
import type { LayerSourceType } from '../../foundation/enums/source';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { EditorLayer } from '../editorTypes';
import { mvrTemplates } from '../layouts/layoutLibrary';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { readScreenLayers } from '../screenLayers';
import { isMultiviewerWindow } from './windowRules';

/** The share of the multiviewer that a new window takes, across and down. */
const WINDOW_SHARE = 1 / 4;
/**
 * The largest distance between edges that count as the same. The device rounds the edges of a template's cells in its
 * own way.
 */
const SAME_PLACE_PX = 2;

const listCells = (screen: ScreenRecord) => {
  const applied = mvrTemplates.findApplied(screen.sn, screen);
  return applied ? listMvrTemplateWindows(applied, screen.mosaic.window) : [];
};

const isSamePlace = (a: Rectangle, b: Rectangle) =>
  (['x', 'y', 'width', 'height'] as const).every((side) => Math.abs(a[side] - b[side]) <= SAME_PLACE_PX);

/** Finds the kind of source that a window was made for, if the cell of its template has one. */
function findCellType({ layerIdObj, window }: EditorLayer): LayerSourceType | undefined {
  const screen = findEditorScreen(layerIdObj.screenGuid);
  const cell = screen && listCells(screen).find((one) => isSamePlace(one, window));
  return cell?.sourceType || undefined;
}

/**
 * Finds why a window of a multiviewer cannot get this source. Only those that were made for a kind of source are bound.
 */
export function findReplaceFlaw({ sourceType }: Pick<SourceItem, 'sourceType'>, layer: EditorLayer) {
  const cellType = isMultiviewerWindow(layer) ? findCellType(layer) : undefined;
  return cellType && cellType !== sourceType ? 'mvr-layer-replace-type-tips' : undefined;
}

/**
 * Gives the place of a new window: the free cell of the template at this point, or else a part of the screen in the
 * shape of the source, with its corner there.
 */
export function placeMvrWindow(source: SourceItem, screen: ScreenRecord, point: Point): Rectangle {
  const windows = readScreenLayers(screen.guid).map((layer) => layer.window);
  const isFree = (cell: Rectangle) => !windows.some((window) => isRectIntersecting(window, cell));
  const cell = listCells(screen).find((one) => isPointInRect(point, one) && isFree(one));
  if (cell) return { x: cell.x, y: cell.y, width: cell.width, height: cell.height };
  const { window } = screen.mosaic;
  const size = getSizeOrDefault(source);
  const whole = Math.min(window.width / size.width, window.height / size.height);
  // The picture of a long wall would get a window below the least size, which could not be made.
  const least = Math.max(CANVAS_LIMITS.minw / size.width, CANVAS_LIMITS.minh / size.height);
  const scale = Math.min(Math.max(whole * WINDOW_SHARE, least), whole);
  const [width, height] = [Math.round(size.width * scale), Math.round(size.height * scale)];
  return {
    x: Math.min(point.x, window.x + window.width - width),
    y: Math.min(point.y, window.y + window.height - height),
    width,
    height,
  };
}

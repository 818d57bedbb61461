// A layout while it is edited: a grid, of which some cells are joined.

import { getBoundingRect, isRectContained, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { buildGridCells } from '../../device/geometry/layoutTemplates';
import { getTemplateGrid } from '../../device/placement/templateCells';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import type { GridCell, LayerTemplate, TemplateCell } from '../../foundation/types/layerTemplate';
import type { LayoutDraft } from './layoutLibrary';

/** A cell of a multiviewer can be meant for one kind of source. */
export type DraftCell = GridCell & Pick<TemplateCell, 'sourceType'>;

const isGridCell = (cell: TemplateCell): cell is DraftCell => 'row' in cell;

export const isJoined = ({ rowSpan, columnSpan }: GridCell) => rowSpan * columnSpan > 1;

const toRect = ({ column, row, columnSpan, rowSpan }: GridCell): Rectangle => ({
  x: column,
  y: row,
  width: columnSpan,
  height: rowSpan,
});

const overlaps = (a: GridCell, b: GridCell) => isRectIntersecting(toRect(a), toRect(b));

/** Whether a cell stands in the way of another one that is being placed. One that holds the other whole does not. */
export function isCellInConflict(cell: GridCell, placed: GridCell): boolean {
  const isSame = isEqual(toRect(cell), toRect(placed));
  return isSame || (overlaps(cell, placed) && !isRectContained(toRect(placed), toRect(cell)));
}

const listJoined = ({ cells, combinationData }: LayoutDraft) =>
  [...combinationData, ...cells].filter(isGridCell).filter(isJoined);

/** Says whether a layout can be edited as a grid. A layout whose cells were placed freely has no grid. */
export const isGridLayout = ({ cells, combinationData }: LayerTemplate) =>
  [...cells, ...combinationData].every(isGridCell);

/** Gives the draft another number of rows and columns. Joined cells that no longer fit are split. */
export function withGrid(draft: LayoutDraft, row: number, column: number): LayoutDraft {
  const typeAt = (cell: GridCell) =>
    draft.cells.filter(isGridCell).find((old) => old.row === cell.row && old.column === cell.column)?.sourceType;
  const fits = (cell: GridCell) => cell.row + cell.rowSpan <= row && cell.column + cell.columnSpan <= column;
  return {
    ...draft,
    layout: [{ type: LayerTemplateType.ALL, row, column }],
    cells: buildGridCells(row, column).map((cell) => ({ ...cell, sourceType: typeAt(cell) ?? cell.sourceType })),
    combinationData: listJoined(draft).filter(fits),
  };
}

const NO_MARGIN = { left: 0, top: 0, right: 0, bottom: 0 };

export const newLayoutDraft = (row: number, column: number) =>
  withGrid({ layout: [], cells: [], combinationData: [], margin: NO_MARGIN, cellGap: 0, radius: 0 }, row, column);

export function toLayoutDraft({ layout, cells, combinationData, margin, cellGap, radius }: LayerTemplate): LayoutDraft {
  const { row, column } = getTemplateGrid({ layout });
  return withGrid({ layout, cells, combinationData, margin, cellGap, radius }, row, column);
}

/**
 * Lists the cells that the operator sees, in reading order: the joined cells, and the single ones that no joined cell
 * covers.
 */
export function listDraftCells(draft: LayoutDraft): DraftCell[] {
  const joined = listJoined(draft);
  const plain = draft.cells.filter(isGridCell).filter((cell) => !joined.some((cover) => overlaps(cover, cell)));
  return [...joined, ...plain].sort((a, b) => a.row - b.row || a.column - b.column);
}

/** Joins all cells of the rectangle between `from` and `to`. Cells that were joined there before are split. */
export function joinCells(draft: LayoutDraft, from: DraftCell, to: GridCell): LayoutDraft {
  const { x, y, width, height } = getBoundingRect([toRect(from), toRect(to)]);
  const cell = { row: y, column: x, rowSpan: height, columnSpan: width, sourceType: from.sourceType };
  const kept = listJoined(draft).filter((joined) => !isCellInConflict(joined, cell));
  return {
    ...draft,
    combinationData: [...kept, cell].filter(isJoined),
  };
}

export const splitCell = (draft: LayoutDraft, cell: GridCell): LayoutDraft => ({
  ...draft,
  combinationData: listJoined(draft).filter((joined) => !overlaps(joined, cell)),
});

/**
 * Gives cells the kind of source that they are for. The kind that they all have already is taken away again. Without
 * any selected cells, all are meant.
 */
export function setCellsType(
  draft: LayoutDraft,
  selected: readonly GridCell[],
  sourceType: LayerSourceType,
): LayoutDraft {
  const shown = listDraftCells(draft);
  const isMeant = (cell: GridCell) =>
    selected.length === 0 || selected.some(({ row, column }) => cell.row === row && cell.column === column);
  const isChosen = shown.filter(isMeant).every((cell) => cell.sourceType === sourceType);
  const change = (cell: TemplateCell): TemplateCell =>
    isGridCell(cell) && isMeant(cell) ? { ...cell, sourceType: isChosen ? LayerSourceType.empty : sourceType } : cell;
  return { ...draft, cells: draft.cells.map(change), combinationData: draft.combinationData.map(change) };
}

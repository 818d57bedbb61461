/*
 * Builds plain grids of single cells and turns the grid places of cells into rectangles, for
 * joined cells as well.
 */
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { LayerSourceType } from '../../foundation/enums/source';
import type { GridCell } from '../../foundation/types/layerTemplate';

/** One cell for every place of the grid, row by row. */
export const buildGridCells = (rows: number, columns: number) =>
  Array.from({ length: rows }, (_, row) =>
    Array.from({ length: columns }, (_, column) => ({
      row,
      rowSpan: 1,
      column,
      columnSpan: 1,
      sourceType: LayerSourceType.empty,
      margin: { top: 0, right: 0, bottom: 0, left: 0 },
    })),
  ).flat();

/**
 * The margin only shifts the cells and does not shrink them. With cells of 100 by 50 and a left
 * margin of 5, row 1 and column 2 start at 205, 50. Missing cells give an empty list.
 */
export const layoutCellRects = <Cell extends GridCell>(
  cells: readonly Cell[] | undefined,
  cellSize: Size,
  margin?: { left?: number; top?: number },
): (Cell & Rectangle)[] =>
  (cells ?? []).map((cell) => ({
    ...cell,
    x: cell.column * cellSize.width + (margin?.left ?? 0),
    y: cell.row * cellSize.height + (margin?.top ?? 0),
    width: cell.columnSpan * cellSize.width,
    height: cell.rowSpan * cellSize.height,
  }));

/*
 * Describes layer templates so that a device's answer becomes a whole record. Each entry of
 * `cells` and `combinationData` is read as a free cell if it has `widthCoefficient`, and otherwise
 * as a grid cell.
 */
import { isRecord } from '../../../../common/isRecord';
import type { FreeCell, GridCell, LayerTemplate, TemplateCell } from '../../../foundation/types/layerTemplate';
import { choiceOf, ID, type Shape, shapeOf } from './shape';

/**
 * Spans default to 1, not 0, so `{ row: 2 }` becomes row 2, column 0, one row high and one column
 * wide.
 */
const GRID_CELL: Shape<GridCell> = shapeOf({ row: 0, column: 0, rowSpan: 1, columnSpan: 1 });
const FREE_CELL: Shape<FreeCell> = shapeOf({
  xCoefficient: 0,
  yCoefficient: 0,
  widthCoefficient: 0,
  heightCoefficient: 0,
});

/** A cell of a layout. A free cell always has a size. */
const CELL = choiceOf<TemplateCell>((cell) => (isRecord(cell) && 'widthCoefficient' in cell ? FREE_CELL : GRID_CELL));

export const LAYER_TEMPLATE: Shape<LayerTemplate> = shapeOf({
  templateId: ID,
  templateIdObj: { type: 0, moduleType: 0 },
  layout: [{ type: 0, row: 0, column: 0 }],
  cells: [CELL],
  combinationData: [CELL],
  margin: { left: 0, top: 0, right: 0, bottom: 0 },
  cellGap: 0,
  radius: 0,
});

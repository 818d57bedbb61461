import { isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { LayerTemplateType } from '../../foundation/enums/layer';
import type { GridCell, LayerTemplate, TemplateCell } from '../../foundation/types/layerTemplate';
import { buildGridCells, layoutCellRects } from '../geometry/layoutTemplates';
import { insideMargin } from './paveWindow';

export type TemplateShape = Pick<LayerTemplate, 'layout' | 'cells' | 'combinationData' | 'margin'>;

export const getTemplateGrid = ({ layout }: Pick<LayerTemplate, 'layout'>) =>
  layout.find(({ type }) => type === LayerTemplateType.ALL) ?? { row: 1, column: 1 };

/**
 * Gives the rectangles of a layout's cells on a screen. `joined` are the cells that were made by joining others, and
 * `plain` are the cells that no joined one covers.
 */
export function getTemplateCells(template: TemplateShape, screen: Rectangle) {
  const { row, column } = getTemplateGrid(template);
  const area = insideMargin(screen, template.margin);
  const unit = { width: Math.ceil(area.width / column), height: Math.ceil(area.height / row) };

  const toRects = (cell: TemplateCell): Rectangle[] =>
    'row' in cell
      ? layoutCellRects([cell], unit, { left: area.x, top: area.y })
      : [
          {
            x: screen.x + cell.xCoefficient,
            y: screen.y + cell.yCoefficient,
            width: cell.widthCoefficient,
            height: cell.heightCoefficient,
          },
        ];

  const joined = template.combinationData.flatMap(toRects);
  const cells: TemplateCell[] = template.cells.length > 0 ? template.cells : buildGridCells(row, column);
  const plain = cells.flatMap(toRects).filter((cell) => !joined.some((cover) => isRectIntersecting(cover, cell)));
  return { joined, plain };
}

const toGridRect = (cell: GridCell): Rectangle => ({
  x: cell.column,
  y: cell.row,
  width: cell.columnSpan,
  height: cell.rowSpan,
});

/** Lists the cells themselves. A default template names none, and every place of its grid is one. */
export function listTemplateCells({ layout, cells, combinationData }: TemplateShape) {
  const { row, column } = getTemplateGrid({ layout });
  const joined = combinationData.filter((cell) => 'row' in cell);
  const all: TemplateCell[] = cells.length > 0 ? cells : buildGridCells(row, column);
  const isCovered = (cell: TemplateCell) =>
    'row' in cell && joined.some((cover) => isRectIntersecting(toGridRect(cover), toGridRect(cell)));
  return { joined: combinationData, plain: all.filter((cell) => !isCovered(cell)) };
}

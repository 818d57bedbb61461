import { clamp } from '../../../common/clamp';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { LayerSourceType } from '../../foundation/enums/source';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { LayerTemplate, TemplateCell } from '../../foundation/types/layerTemplate';
import type { ThumbTiming } from '../../foundation/types/timing';
import { getTemplateGrid, listTemplateCells } from '../placement/templateCells';

/** A template of a multiviewer. Its padding may be missing, and is then zero. */
export type MvrTemplate = Pick<LayerTemplate, 'layout' | 'cells'> & { padding?: number; cellGap?: number };

export interface TemplateCellLayout extends Rectangle {
  id: number;
  /** The colour of the border, by its name in the theme. It tells the kind of source that the cell is for. */
  borderColor: string;
}

const BORDER_COLOURS: Readonly<Partial<Record<LayerSourceType, string>>> = {
  [LayerSourceType.PGM]: 'r05',
  [LayerSourceType.PVW]: 'g06',
  [LayerSourceType.input]: 'a06',
};
const OTHER_COLOUR = 'wt20';

/** Lays a template's cells out in an area. The template counts its lengths in the pixels of the base size. */
export function computeTemplateCellLayout(
  { layout, cells, padding = 0, cellGap = 0 }: MvrTemplate,
  target: Size,
  base: Size,
): TemplateCellLayout[] {
  const { row, column } = getTemplateGrid({ layout });
  const across = toAxis({ padding, cellGap, count: column, target: target.width, base: base.width });
  const down = toAxis({ padding, cellGap, count: row, target: target.height, base: base.height });

  const toRect = (cell: TemplateCell): Rectangle => {
    if ('xCoefficient' in cell) {
      return {
        x: across.scale(cell.xCoefficient),
        y: down.scale(cell.yCoefficient),
        width: across.scale(cell.widthCoefficient),
        height: down.scale(cell.heightCoefficient),
      };
    }
    return {
      x: across.startOf(cell.column),
      y: down.startOf(cell.row),
      width: across.lengthOf(cell.columnSpan),
      height: down.lengthOf(cell.rowSpan),
    };
  };

  return cells.map((cell, id) => {
    const rect = toRect(cell);
    const x = clamp(rect.x, 0, target.width);
    const y = clamp(rect.y, 0, target.height);
    return {
      id,
      x,
      y,
      width: clamp(rect.width, 0, target.width - x),
      height: clamp(rect.height, 0, target.height - y),
      borderColor: (cell.sourceType && BORDER_COLOURS[cell.sourceType]) || OTHER_COLOUR,
    };
  });
}

interface Axis {
  padding: number;
  cellGap: number;
  count: number;
  target: number;
  base: number;
}

function toAxis({ padding, cellGap, count, target, base }: Axis) {
  const scale = (length: number) => (length / base) * target;
  const [edge, gap] = [scale(padding), scale(cellGap)];
  const usable = Math.max(target - 2 * edge, 0) - gap * Math.max(count - 1, 0);
  const cell = count > 0 ? usable / count : 0;
  return {
    scale,
    startOf: (at: number) => edge + at * (cell + gap),
    lengthOf: (span: number) => cell * span + Math.max(span - 1, 0) * gap,
  };
}

/**
 * Lists where the cells of a template lie on a multiviewer, with the kinds of source that they are for. A template that
 * was saved here has margins in place of a padding, and they are all alike.
 */
export function listMvrTemplateWindows(
  template: LayerTemplate & Pick<MvrTemplate, 'padding'>,
  screen: Rectangle,
): (Rectangle & Pick<TemplateCell, 'sourceType'>)[] {
  const { joined, plain } = listTemplateCells(template);
  const cells = [...joined, ...plain];
  return computeTemplateCellLayout(toMvrTemplate(template, cells), screen, screen).map((cell, at) => {
    const edge = (start: number, length: number) => Math.round(start + length);
    const [x, y] = [edge(screen.x, cell.x), edge(screen.y, cell.y)];
    return {
      x,
      y,
      sourceType: cells[at]?.sourceType,
      width: edge(screen.x + cell.x, cell.width) - x,
      height: edge(screen.y + cell.y, cell.height) - y,
    };
  });
}

export const toMvrTemplate = (
  { layout, padding, margin, cellGap }: LayerTemplate & Pick<MvrTemplate, 'padding'>,
  cells: TemplateCell[],
): MvrTemplate => ({ layout, cells, cellGap, padding: padding ?? margin.left });

/** Gives the size in which a multiviewer is drawn: what it sends now, or else what it was set to. */
export function getMvrThumbnailSize(
  screen: Partial<Record<'actualThumbTiming' | 'presetThumbTiming', Partial<ThumbTiming>>> | undefined,
): Size {
  const actual = screen?.actualThumbTiming;
  const isSending = actual?.width && actual.height && actual.frame;
  const timing = isSending ? actual : screen?.presetThumbTiming;
  return { width: timing?.width || CANVAS_LIMITS.defaultW, height: timing?.height || CANVAS_LIMITS.defaultH };
}

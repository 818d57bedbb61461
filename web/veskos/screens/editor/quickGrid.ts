import { sortRectsInRows } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { logger } from '../../foundation/logging/logger';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { ScreenMosaic } from '../../foundation/types/screen';
import { changeOutputs, type Outputs } from '../mosaic/changeOutputs';
import { placeOutput } from './moveOutputs';

export interface GridTemplate {
  row: number;
  col: number;
}

/** The most rows of a grid, and the most columns. */
export const MAX_GRID_SIDE = 40;

export const fitsGrid = ({ row, col }: GridTemplate, outputCount: number) => row * col >= outputCount;

export const applyQuickGrid = (guid: string, template: GridTemplate) =>
  changeOutputs(
    guid,
    (beforeOutputList) => {
      const outputList = snapOutputsToTemplate(template, beforeOutputList);
      logger.info('顶部工具栏快速模版布局参数:', { guid, outputList, template, beforeOutputList });
      return outputList;
    },
    { template },
  );

/**
 * Fills the grid row by row in reading order, from the corner of the screen. A column is as wide as its widest output,
 * a row as high as its highest. A grid that is too small gets more rows: no output is ever dropped.
 */
export function snapOutputsToTemplate({ col }: GridTemplate, outputs: Outputs): Outputs {
  if (col < 1) return outputs;
  const corner = getLayersBoundingBox(outputs);
  const cells = sortRectsInRows(outputs.map((output) => ({ ...getOutputVisibleRect(output), output })));
  const widths: number[] = [];
  const heights: number[] = [];
  for (const [at, { width, height }] of cells.entries()) {
    widths[at % col] = Math.max(widths[at % col] ?? 0, width);
    heights[Math.floor(at / col)] = Math.max(heights[Math.floor(at / col)] ?? 0, height);
  }
  return outputs.map((output) => {
    const at = cells.findIndex((cell) => cell.output === output);
    const x = corner.x + sum(widths.slice(0, at % col));
    return placeOutput(output, { x, y: corner.y + sum(heights.slice(0, Math.floor(at / col))) });
  });
}

/** The cells that still wait for a connector. There are none once an output has left the grid. */
export function listFreeCells({ splice, outputs }: Pick<ScreenMosaic, 'splice'> & { outputs: Outputs }): Rectangle[] {
  const { row = 0, column = 0 } = splice ?? {};
  if (row * column < 2 || Math.max(row, column) > MAX_GRID_SIDE) return [];
  const taken = outputs.map(getOutputVisibleRect);
  const { width, height } = taken[0] ?? { width: CANVAS_LIMITS.defaultW, height: CANVAS_LIMITS.defaultH };
  // The grid's corner is not stored. Without an output in its first row or column, the origin is the best guess.
  for (const corner of [{ x: 0, y: 0 }, getLayersBoundingBox(outputs)]) {
    const cells = Array.from({ length: row * column }, (_, at) => ({
      x: corner.x + (at % column) * width,
      y: corner.y + Math.floor(at / column) * height,
      width,
      height,
    }));
    const free = cells.filter((cell) => !taken.some((rect) => isEqual(rect, cell)));
    if (free.length + taken.length === cells.length) return free;
  }
  return [];
}

const sum = (lengths: readonly number[]) => lengths.reduce((total, length) => total + length, 0);

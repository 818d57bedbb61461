// The crosspoints of the audio matrix, as the page keeps them for each device.
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { AudioMatrix } from '../../foundation/types/interfaceAudio';

export interface Crosspoint {
  columnHeader: string;
  rowHeader: string;
  mappingEnable: OnOff;
}

const HEADER = /^\d+(,\d+){4}$/;

const isHeader = (header: unknown): header is string => typeof header === 'string' && HEADER.test(header);

/**
 * Makes a matrix of what a device has sent, in which every row is as long as the list of columns. A line that cannot be
 * read is left out by itself, so that no other line gets its crosspoints.
 */
export function toWholeMatrix(detail: { [Field in keyof AudioMatrix]?: unknown } | null): AudioMatrix {
  const [columns, rows, data] = (['columnHeader', 'rowHeader', 'matrixData'] as const).map((field): unknown[] => {
    const list = detail?.[field];
    return Array.isArray(list) ? list : [];
  }) as [unknown[], unknown[], unknown[]];
  const kept = rows.flatMap((header, at) => {
    const cells = data[at];
    return isHeader(header) && Array.isArray(cells) && cells.length === columns.length ? { header, cells } : [];
  });
  const isWhole = columns.every(isHeader);
  if (!isWhole || kept.length < rows.length) logger.warn('[audioMatrix] unreadable lines were left out');
  return {
    columnHeader: columns.filter(isHeader),
    rowHeader: kept.map(({ header }) => header),
    matrixData: kept.map(({ cells }) =>
      cells.filter((_, at) => isHeader(columns[at])).map((cell) => (Number(cell) === OnOff.on ? OnOff.on : OnOff.off)),
    ),
  };
}

/** Lists the row that feeds each column, by their places. A column without a feed has -1. */
export function listFeeds({ columnHeader, matrixData }: AudioMatrix): number[] {
  const feeds = new Array<number>(columnHeader.length).fill(-1);
  for (const [row, cells] of matrixData.entries()) {
    for (let column = cells.indexOf(OnOff.on); column >= 0; column = cells.indexOf(OnOff.on, column + 1)) {
      if (feeds[column] === -1) feeds[column] = row;
    }
  }
  return feeds;
}

/**
 * Switches crosspoints one after another. Each column takes its sound from one row at most, so switching one on
 * switches the others of its column off. A crosspoint that the matrix does not have is ignored.
 */
export function updateMatrixData(matrix: AudioMatrix, points: readonly Crosspoint[]): AudioMatrix {
  const matrixData = [...matrix.matrixData];
  const places: string[] = [];
  for (const { columnHeader, rowHeader, mappingEnable } of points) {
    const column = matrix.columnHeader.indexOf(columnHeader);
    const row = matrix.rowHeader.indexOf(rowHeader);
    if (column < 0 || row < 0) continue;
    places.push(`${row}, ${column}`);
    for (const [at, cells] of matrixData.entries()) {
      const next = at === row ? mappingEnable : mappingEnable ? OnOff.off : cells[column];
      if (next !== undefined && cells[column] !== next) matrixData[at] = cells.with(column, next);
    }
  }
  if (places.length > 0) logger.info(`增量更新矩阵数据--(rowIdx, colIdx: ${places.join('; ')})`);
  const hasChanged = matrixData.some((cells, at) => cells !== matrix.matrixData[at]);
  return hasChanged ? { ...matrix, matrixData } : matrix;
}

import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';

type PlacedOutput = Pick<MosaicOutput, 'pos' | 'crop'>;

export function boundingWindow(outputs: PlacedOutput[]): Rectangle {
  if (outputs.length === 0) return { x: 0, y: 0, width: 0, height: 0 };
  const parts = outputs.map(visiblePart);
  const x = Math.min(...parts.map((part) => part.x));
  const y = Math.min(...parts.map((part) => part.y));
  return {
    x,
    y,
    width: Math.max(...parts.map((part) => part.x + part.width)) - x,
    height: Math.max(...parts.map((part) => part.y + part.height)) - y,
  };
}

/** Whether equal outputs stand in full rows and columns at even steps. Only then does one overlap fit them all. */
export function isRegularGrid(outputs: PlacedOutput[]): boolean {
  const parts = outputs.map(visiblePart);
  const { columns, rows } = listStarts(outputs);
  return (
    new Set(parts.map(({ width, height }) => `${width} ${height}`)).size <= 1 &&
    new Set(parts.map(({ x, y }) => `${x} ${y}`)).size === columns.length * rows.length &&
    [columns, rows].every((starts) => distinct(steps(starts)).length <= 1)
  );
}

/** Where the columns and the rows begin, in ascending order. */
export function listStarts(outputs: PlacedOutput[]) {
  const parts = outputs.map(visiblePart);
  return { columns: distinct(parts.map(({ x }) => x)), rows: distinct(parts.map(({ y }) => y)) };
}

const visiblePart = ({ pos, crop }: PlacedOutput): Rectangle => ({ ...crop, x: pos.x + crop.x, y: pos.y + crop.y });
const distinct = (values: number[]) => [...new Set(values)].sort((a, b) => a - b);
const steps = (starts: number[]) => starts.slice(1).map((start, index) => start - (starts[index] ?? start));

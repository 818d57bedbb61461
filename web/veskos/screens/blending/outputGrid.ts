// The seams between the outputs of a screen. Basic blending and bezels treat all seams of one direction alike, which
// needs outputs of one size in full rows and columns at even steps.
import type { Axis } from '../../../common/geometry/snapping';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { EdgeSide } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { placeOutput } from '../editor/moveOutputs';
import { LENGTH_OF } from '../editor/resizeOutput';
import type { Outputs, ScreenOutput } from '../mosaic/changeOutputs';

export type BorderSide = Exclude<EdgeSide, EdgeSide.none>;

export const BORDER_SIDES: readonly BorderSide[] = [EdgeSide.top, EdgeSide.bottom, EdgeSide.left, EdgeSide.right];

/** The axis that crosses a border of this side. */
export const axisOf = (side: EdgeSide): Axis | undefined =>
  ({
    [EdgeSide.none]: undefined,
    [EdgeSide.top]: 'y',
    [EdgeSide.bottom]: 'y',
    [EdgeSide.left]: 'x',
    [EdgeSide.right]: 'x',
  })[side] as Axis | undefined;

/** Where the columns (x) and the rows (y) begin. */
export type OutputGrid = Readonly<Record<Axis, readonly number[]>>;

/** Finds the grid that the outputs form. Gives nothing where it is not regular. */
export function readOutputGrid(outputs: Outputs): OutputGrid | undefined {
  const rects = outputs.map(getOutputVisibleRect);
  const [first] = rects;
  if (!first) return undefined;
  const startsOf = (axis: Axis) => [...new Set(rects.map((rect) => rect[axis]))].sort((a, b) => a - b);
  const grid = { x: startsOf('x'), y: startsOf('y') };
  const isEven = (starts: readonly number[]) =>
    starts.every((start, at) => at === 0 || start - (starts[at - 1] ?? 0) === (starts[1] ?? 0) - (starts[0] ?? 0));
  const isRegular =
    rects.every(({ width, height }) => width === first.width && height === first.height) &&
    new Set(rects.map(({ x, y }) => `${x} ${y}`)).size === rects.length &&
    rects.length === grid.x.length * grid.y.length &&
    isEven(grid.x) &&
    isEven(grid.y);
  return isRegular ? grid : undefined;
}

/** How much neighbours overlap along an axis. Negative where there is a gap between them. */
export function readOverlap(outputs: Outputs, axis: Axis): number {
  const [first, second] = readOutputGrid(outputs)?.[axis] ?? [];
  const length = outputs[0]?.crop[LENGTH_OF[axis]] ?? 0;
  return first === undefined || second === undefined ? 0 : length - (second - first);
}

/** Moves the columns or rows together, or apart, from the first one on. */
export function withOverlap(outputs: Outputs, axis: Axis, overlap: number): Outputs {
  const starts = readOutputGrid(outputs)?.[axis] ?? [];
  const [first] = starts;
  if (first === undefined || starts.length < 2) return outputs;
  return outputs.map((output) => {
    const at = starts.indexOf(getOutputVisibleRect(output)[axis]);
    return placeOutput(output, { [axis]: first + at * (output.crop[LENGTH_OF[axis]] - overlap) });
  });
}

export interface OutputBorders {
  top: Border;
  bottom: Border;
  left: Border;
  right: Border;
  crop: ScreenOutput['crop'];
}

interface Border {
  type: BorderSide;
  selected: boolean;
}

/** Whether another output adjoins this side in the grid. An outer edge is no seam. */
function isSeam(output: ScreenOutput, side: BorderSide, grid: OutputGrid): boolean {
  const axis = axisOf(side) ?? 'x';
  const outermost = side === EdgeSide.left || side === EdgeSide.top ? grid[axis][0] : grid[axis].at(-1);
  return getOutputVisibleRect(output)[axis] !== outermost;
}

/**
 * The selected borders of each output, by its key. Choosing one side selects both sides of every seam of its direction.
 */
export function getSelectedBordersInfo(outputs: Outputs, side: EdgeSide): ReadonlyMap<string, OutputBorders> {
  const grid = readOutputGrid(outputs);
  return new Map(
    outputs.map((output) => {
      const border = (type: BorderSide): Border => ({
        type,
        selected: grid !== undefined && axisOf(type) === axisOf(side) && isSeam(output, type, grid),
      });
      const { top, bottom, left, right } = EdgeSide;
      const borders = { top: border(top), bottom: border(bottom), left: border(left), right: border(right) };
      return [bottomInterfaceKey(output), { ...borders, crop: output.crop }];
    }),
  );
}

/** The most pixels that a selected border can take. Where both directions are selected, the smaller one counts. */
export function getSelectedBorderLimit(info: ReadonlyMap<string, OutputBorders> | undefined): number | null {
  const lengths = [...(info?.values() ?? [])].flatMap(({ top, bottom, left, right, crop }) =>
    [top, bottom, left, right]
      .filter(({ selected }) => selected)
      .map(({ type }) => crop[LENGTH_OF[axisOf(type) ?? 'x']]),
  );
  return lengths.length > 0 ? Math.min(...lengths) : null;
}

/*
 * Lines up or packs the chosen outputs and hands back a new list, with the others as they were.
 * Both functions measure a box around the chosen outputs, work out a new start along one axis and
 * leave the move to placeOutput, which rounds and clamps it. The lists passed in are not changed.
 */
import type { Rectangle } from '../../../common/geometry/shapes';
import type { Axis } from '../../../common/geometry/snapping';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { isAmong, type Outputs, type ScreenOutput } from '../mosaic/changeOutputs';
import { placeOutput } from './moveOutputs';
import { LENGTH_OF } from './resizeOutput';

const endOf = (rect: Rectangle, axis: Axis) => rect[axis] + rect[LENGTH_OF[axis]];

/** Aligns outputs to one side of the box around them. */
export function alignOutputs(outputs: Outputs, keys: readonly string[], axis: Axis, side: 'start' | 'end'): Outputs {
  const box = getLayersBoundingBox(outputs.filter(isAmong(keys)));
  return outputs.map((output) => {
    if (!isAmong(keys)(output)) return output;
    // With the box ending at 900, an output whose crop is 100 wide starts at 800.
    const start = side === 'start' ? box[axis] : endOf(box, axis) - output.crop[LENGTH_OF[axis]];
    return placeOutput(output, { [axis]: start });
  });
}

/** Closes the gaps and overlaps along one axis. Each row, or column, is packed by itself. */
export function arrangeOutputs(outputs: Outputs, keys: readonly string[], axis: Axis): Outputs {
  const across = axis === 'x' ? 'y' : 'x';
  const chosen = outputs.filter(isAmong(keys));
  const start = getLayersBoundingBox(chosen)[axis];
  const placed = new Map<ScreenOutput, ScreenOutput>();
  // The nearest goes first, so the ends it is packed against are final. The sort works on the
  // filtered copy.
  for (const output of chosen.sort((a, b) => getOutputVisibleRect(a)[axis] - getOutputVisibleRect(b)[axis])) {
    const own = getOutputVisibleRect(output);
    // Strict comparisons: outputs that merely touch across the axis count as separate rows.
    const ends = Array.from(placed.values(), getOutputVisibleRect)
      .filter((other) => other[across] < endOf(own, across) && own[across] < endOf(other, across))
      .map((other) => endOf(other, axis));
    // Without a placed neighbour in its row, an output goes to the common start.
    placed.set(output, placeOutput(output, { [axis]: Math.max(start, ...ends) }));
  }
  return outputs.map((output) => placed.get(output) ?? output);
}

// What a drag in a screen view would do, from how far the pointer has come. All lengths are in the pixels of the
// mosaic.

import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { type Axis, snapLines, snapRect } from '../../../common/geometry/snapping';
import { getLayersBoundingBox, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { isAmong, type OutputChange, type Outputs, withoutOutputs } from '../mosaic/changeOutputs';
import { moveOutputs } from './moveOutputs';
import { LENGTH_OF, type ResizeHandle, resizeOutput } from './resizeOutput';

export interface Gesture {
  change: OutputChange;
  guides: Partial<Point>;
}

export interface Drag {
  outputs: Outputs;
  /** The keys of the outputs that are held. */
  keys: readonly string[];
  freeCells: readonly Rectangle[];
  offset: Point;
  /** From how far an edge snaps to another. */
  reach: number;
}

const add = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });

const listTargets = ({ outputs, keys, freeCells }: Drag) => [
  ...withoutOutputs(outputs, keys).map(getOutputVisibleRect),
  ...freeCells,
];

const heldBox = ({ outputs, keys }: Drag) => getLayersBoundingBox(outputs.filter(isAmong(keys)));

/**
 * A drag that moves outputs. They also snap to their old place, so that a move along one axis leaves the other as it
 * was.
 */
export function toMoveGesture(drag: Drag): Gesture {
  const box = heldBox(drag);
  const { offset, guides } = snapRect({ ...box, ...add(box, drag.offset) }, [...listTargets(drag), box], drag.reach);
  return { guides, change: (outputs) => moveOutputs(outputs, drag.keys, add(drag.offset, offset)) };
}

export function toResizeGesture(drag: Drag, handle: ResizeHandle): Gesture {
  const box = heldBox(drag);
  const edge = (axis: Axis) =>
    handle[axis] === 0 ? [] : [box[axis] + (handle[axis] > 0 ? box[LENGTH_OF[axis]] : 0) + drag.offset[axis]];
  const { offset, guides } = snapLines({ x: edge('x'), y: edge('y') }, listTargets(drag), drag.reach);
  const change: OutputChange = (outputs) =>
    outputs.map((one) => (isAmong(drag.keys)(one) ? resizeOutput(one, handle, add(drag.offset, offset)) : one));
  return { guides, change };
}

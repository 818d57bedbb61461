import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { EdgeSide } from '../../foundation/enums/screen';
import type { Outputs } from './changeOutputs';

/**
 * Takes the feathers of the basic blending off borders beyond which no other output lies, as after a neighbour has left.
 * They would darken the edge of the picture.
 */
export function withoutOuterFeathers(outputs: Outputs): Outputs {
  const rects = outputs.map(getOutputVisibleRect);
  return outputs.map((output) => {
    const own = getOutputVisibleRect(output);
    const hasNeighbour = {
      [EdgeSide.none]: () => false,
      [EdgeSide.top]: () => rects.some(({ y }) => y < own.y),
      [EdgeSide.bottom]: () => rects.some(({ y }) => y > own.y),
      [EdgeSide.left]: () => rects.some(({ x }) => x < own.x),
      [EdgeSide.right]: () => rects.some(({ x }) => x > own.x),
    };
    const feather = output.feather.filter(({ type }) => hasNeighbour[type as EdgeSide]());
    return feather.length < output.feather.length ? { ...output, feather } : output;
  });
}

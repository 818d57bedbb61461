import type { Point } from '../../../common/geometry/shapes';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { CANVAS_EXTENT } from '../../foundation/tables/canvasLimits';
import { isAmong, type Outputs, type ScreenOutput } from '../mosaic/changeOutputs';

const outputPositionLimit = CANVAS_EXTENT;

/**
 * Gives the allowed place that is nearest to that of the output. Gives nothing for an output that is too large to lie
 * anywhere within the limit.
 */
export function clampOutputPosition({ pos, crop }: Pick<ScreenOutput, 'pos' | 'crop'>): Point | undefined {
  const { w, h } = outputPositionLimit;
  const x = Math.min(Math.max(pos.x, -w), w - Math.min(pos.width, crop.width));
  const y = Math.min(Math.max(pos.y, -h), h - Math.min(pos.height, crop.height));
  return x >= -w && y >= -h ? { x, y } : undefined;
}

/** Puts the corner of the output's visible part there, to a whole pixel. */
export function placeOutput(output: ScreenOutput, corner: Partial<Point>): ScreenOutput {
  const { x, y } = { ...getOutputVisibleRect(output), ...corner };
  const { crop } = output;
  // Adding 0 keeps a rounded -0 out.
  const pos = { ...output.pos, x: Math.round(x - crop.x) + 0, y: Math.round(y - crop.y) + 0 };
  const place = clampOutputPosition({ pos, crop });
  return place ? { ...output, pos: { ...pos, ...place } } : output;
}

/** Moves outputs together. They keep their distances: all stop where the first one meets the limit. */
export function moveOutputs(outputs: Outputs, keys: readonly string[], offset: Point): Outputs {
  const shift = (output: ScreenOutput, by: Point) => {
    const { x, y } = getOutputVisibleRect(output);
    return placeOutput(output, { x: x + by.x, y: y + by.y });
  };
  const allowed = outputs.filter(isAmong(keys)).reduce((by, output) => {
    const { pos } = shift(output, by);
    return { x: pos.x - output.pos.x, y: pos.y - output.pos.y };
  }, offset);
  return outputs.map((output) => (isAmong(keys)(output) ? shift(output, allowed) : output));
}

import type { Point } from '../../../common/geometry/shapes';
import type { Axis } from '../../../common/geometry/snapping';
import { withCrop } from '../../device/screenRules/feathers';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import type { ScreenOutput } from '../mosaic/changeOutputs';

/** Which edge of each axis a handle moves: the near one (-1), the far one (1) or none. */
export type ResizeHandle = Record<Axis, -1 | 0 | 1>;

export const LENGTH_OF = { x: 'width', y: 'height' } as const;

const MIN_LENGTH = { x: LAYER_WINDOW_BOUNDS.minw, y: LAYER_WINDOW_BOUNDS.minh };

/**
 * Resizes an output by one of its handles. That changes its crop, which stays inside the frame: the frame has the size
 * of the connector's timing.
 */
export function resizeOutput(output: ScreenOutput, handle: ResizeHandle, offset: Point): ScreenOutput {
  const crop = { ...output.crop };
  for (const axis of ['x', 'y'] as const) {
    const length = LENGTH_OF[axis];
    const least = Math.min(MIN_LENGTH[axis], crop[length]);
    const step = Math.round(offset[axis]);
    const end = crop[axis] + crop[length];
    if (handle[axis] < 0) {
      crop[axis] = Math.min(Math.max(crop[axis] + step, 0), end - least);
      crop[length] = end - crop[axis];
    } else if (handle[axis] > 0) {
      // Some devices report a frame without a size.
      const room = Math.max(output.pos[length], end) - crop[axis];
      crop[length] = Math.min(Math.max(crop[length] + step, least), room);
    }
  }
  return withCrop(output, crop);
}

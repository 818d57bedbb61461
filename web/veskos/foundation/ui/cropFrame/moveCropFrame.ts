import { clamp } from '../../../../common/clamp';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';

export type CropEdge = 'top' | 'bottom' | 'left' | 'right';

const AXES = {
  left: ['x', 'width'],
  right: ['x', 'width'],
  top: ['y', 'height'],
  bottom: ['y', 'height'],
} as const;

/** Moves one edge of a frame, or the whole frame. It stays within the picture, and its sides keep the least length. */
export function moveCropFrame(
  frame: Rectangle,
  edge: CropEdge | undefined,
  distance: Point,
  picture: Size,
  least: number,
): Rectangle {
  if (!edge) {
    return {
      ...frame,
      x: Math.round(clamp(frame.x + distance.x, 0, picture.width - frame.width)),
      y: Math.round(clamp(frame.y + distance.y, 0, picture.height - frame.height)),
    };
  }
  const [axis, side] = AXES[edge];
  const end = frame[axis] + frame[side];
  if (edge === 'left' || edge === 'top') {
    const start = Math.round(clamp(frame[axis] + distance[axis], 0, end - least));
    return { ...frame, [axis]: start, [side]: end - start };
  }
  return { ...frame, [side]: Math.round(clamp(frame[side] + distance[axis], least, picture[side] - frame[axis])) };
}

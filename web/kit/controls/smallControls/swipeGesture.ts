/**
 * Sorts a movement by its angle to the horizontal axis, towards either side. The length of the
 * movement plays no part, so callers must rule out tiny ones themselves.
 */
export type SwipeDirection = 'horizontal' | 'vertical';

/** How long a finger may rest and still be swiping. */
export const SWIPE_WINDOW_MS = 300;

const HALF_TURN_DEGREES = 180;

export function classifySwipe(dx: number, dy: number, toleranceDegrees: number): SwipeDirection {
  const angle = (Math.atan2(dy, dx) * HALF_TURN_DEGREES) / Math.PI;
  const isHorizontal =
    Math.abs(angle) <= toleranceDegrees ||
    angle >= HALF_TURN_DEGREES - toleranceDegrees ||
    angle < toleranceDegrees - HALF_TURN_DEGREES;
  return isHorizontal ? 'horizontal' : 'vertical';
}

export type SwipeDirection = 'next' | 'previous' | 'up' | 'down';

type Place = Pick<Touch, 'pageX' | 'pageY'>;

/** The least distance of a swipe. A finger that has moved less has only tapped. */
const LEAST_TRAVEL_PX = 2;
const HALF_TURN_DEGREES = 180;
const SIDEWAYS_DEGREES = 45;

/** Says where a finger has gone. Pages move with it, so one to the left brings the next page. */
export function swipeDirection(start: Place, end: Place): SwipeDirection | undefined {
  const [dx, dy] = [end.pageX - start.pageX, end.pageY - start.pageY];
  if (Math.abs(dx) < LEAST_TRAVEL_PX && Math.abs(dy) < LEAST_TRAVEL_PX) return undefined;
  const degrees = (Math.atan2(dy, dx) * HALF_TURN_DEGREES) / Math.PI;
  if (Math.abs(degrees) <= SIDEWAYS_DEGREES && degrees !== -SIDEWAYS_DEGREES) return 'previous';
  if (degrees >= -HALF_TURN_DEGREES + SIDEWAYS_DEGREES && degrees <= -SIDEWAYS_DEGREES) return 'up';
  return degrees > 0 && degrees < HALF_TURN_DEGREES - SIDEWAYS_DEGREES ? 'down' : 'next';
}

/** On the factory's pages a swipe to the left leads back. On the cards of the console it leads on. */
export enum SwipeDirection {
  DEFAULT = 'default',
  up = 'up',
  down = 'down',
  previous = 'previous',
  next = 'next',
}

/** The angles between the directions of a swipe, in degrees. */
export enum SwipeAngle {
  angle_45 = 45,
  angle_135 = 135,
  angle_180 = 180,
  mins_angle_45 = -45,
  mins_angle_135 = -135,
  mins_angle_180 = -180,
}

const SMALLEST_SWIPE_PX = 2;

interface Point {
  x: number;
  y: number;
}

/**
 * Says in which direction a swipe went. Exactly halfway between two directions, the order of these questions decides.
 */
export function classifySwipeDirection(start: Point, end: Point): SwipeDirection {
  const [dx, dy] = [end.x - start.x, end.y - start.y];
  if (Math.abs(dx) < SMALLEST_SWIPE_PX && Math.abs(dy) < SMALLEST_SWIPE_PX) return SwipeDirection.DEFAULT;
  const angle = (Math.atan2(dy, dx) * SwipeAngle.angle_180) / Math.PI;
  if (angle >= SwipeAngle.mins_angle_135 && angle <= SwipeAngle.mins_angle_45) return SwipeDirection.up;
  if (angle > SwipeAngle.angle_45 && angle < SwipeAngle.angle_135) return SwipeDirection.down;
  if (angle >= SwipeAngle.angle_135 || angle < SwipeAngle.mins_angle_135) return SwipeDirection.previous;
  return SwipeDirection.next;
}

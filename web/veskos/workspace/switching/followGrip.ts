import { clamp } from '../../../common/clamp';
import { getDragThreshold } from '../../../kit/gestures/trackPointerDrag';

type Place = Pick<PointerEvent, 'pointerType' | 'clientY'>;

/** On how many times its length the handle makes up its lag. */
const MAKE_UP_LENGTHS = 3;

/**
 * Says of each move of the hand on the T-bar how far the handle goes up with it, in pixels. A finger has gone a part of the
 * way before its press is a drag. The programme would jump by that, so the handle lags behind at first, and makes it up.
 */
export function followGrip(press: Place): (hand: Pick<Place, 'clientY'>) => number {
  const mostPx = getDragThreshold(press);
  let lagPx: number | undefined;
  return ({ clientY }) => {
    const wayPx = press.clientY - clientY;
    lagPx ??= clamp(wayPx, -mostPx, mostPx);
    const sincePx = wayPx - lagPx;
    return lagPx === 0 ? wayPx : sincePx + lagPx * Math.min(1, Math.abs(sincePx / lagPx) / MAKE_UP_LENGTHS);
  };
}

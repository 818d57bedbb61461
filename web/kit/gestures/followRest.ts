import { getDragThreshold } from './trackPointerDrag';

type Place = Pick<PointerEvent, 'pointerType' | 'clientX' | 'clientY'>;

/**
 * Says of each move of a pressed pointer whether it moves what it has taken hold of. A finger rolls as it taps, so it first
 * has to leave its place, and takes hold anew there. Any other pointer moves things at once.
 */
export function followRest(press: Place): (move: Place) => 'resting' | 'leaving' | 'moving' {
  let isResting = press.pointerType === 'touch';
  return (move) => {
    if (!isResting) return 'moving';
    const wayPx = Math.hypot(move.clientX - press.clientX, move.clientY - press.clientY);
    isResting = wayPx < getDragThreshold(press);
    return isResting ? 'resting' : 'leaving';
  };
}

import { clampToRange } from '../../../common/clamp';

/**
 * Works out the second of two linked values, such as the height for a width. If it would leave its range it stops at
 * the limit, and the first value is adapted to it.
 */
export function clampLinkedPair(value: number, range: { min: number; max: number }, factor: number) {
  const wanted = Math.round(value * factor);
  const valueTwo = clampToRange(wanted, range);
  return { valueOne: valueTwo === wanted ? value : Math.round(valueTwo / factor), valueTwo };
}

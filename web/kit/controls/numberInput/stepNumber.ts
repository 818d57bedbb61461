import { clamp } from '../../../common/clamp';
import type { NumberEntry, NumberRules } from './numberEntry';
import { precisionFromStep, roundToWhole } from './rounding';

export enum PressDirection {
  zoomIn = 'zoomIn',
  zoomOut = 'zoomOut',
}

export const LONG_PRESS_DELAY = 400;
export const MIN_REPEAT_INTERVAL = 50;

const SPEED_UP_PER_REPEAT_MS = 10;
const SHIFT_STEP_FACTOR = 10;

export function repeatIntervalMs(repeatCount: number): number {
  return Math.max(MIN_REPEAT_INTERVAL, LONG_PRESS_DELAY - SPEED_UP_PER_REPEAT_MS * repeatCount);
}

export function isStepBlocked(entry: NumberEntry, direction: PressDirection, { min, max, loop }: NumberRules): boolean {
  if (entry.isMixed || !entry.expression.hasCalcResult || max < min) return true;
  const end = direction === PressDirection.zoomIn ? max : min;
  return !loop && entry.text !== '' && Number(entry.text) === end;
}

/** The next value on the grid of whole steps counted from 0. */
export function stepNumber(entry: NumberEntry, direction: PressDirection, isShift: boolean, rules: NumberRules) {
  const { min, max, loop } = rules;
  const isUp = direction === PressDirection.zoomIn;
  const size = stepSize(isShift, rules);
  const scale = 10 ** precisionFromStep(size);
  const unit = Math.round(size * scale) || 1;
  const target = (Number(entry.text) || 0) + (isUp ? size : -size);
  const value = (roundToWhole(Math.round(target * scale) / unit, rules.precisionType) * unit) / scale;

  if (loop && isUp && value >= max) return min;
  if (loop && !isUp && value <= min) return max;
  return clamp(value + 0, min, max);
}

function stepSize(isShift: boolean, { step, shiftStep, precision }: NumberRules): number {
  const size = step || 1 / 10 ** precision;
  return isShift ? shiftStep || size * SHIFT_STEP_FACTOR : size;
}

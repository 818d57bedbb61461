// What a movement of a knob or fader means for the value that it is bound to.
import { clamp } from '../../../common/clamp';
import type { BindFieldAttr } from '../../../kit/form/section';
import { ControlKind } from '../../foundation/enums/desk';

/** The full travel of a fader. Its positions are whole per cents. */
export const MIDI_PERCENT_SCALE = 100;
/**
 * The largest range of which a fraction of a turn moves the same fraction. In a larger one it moves as much as in this.
 */
export const KNOB_RANGE_CAP = 8000;
/** A slow turn changes the value by no more than this at a time. */
export const KNOB_FINE_STEP_CAP = 25;

/** The report of a movement. */
export interface MidiControlReport {
  unique: string;
  type: ControlKind;
  /** A knob's movement in steps or as a fraction of the range, or the position of a fader in per cent. */
  value: number;
  /** The movement of a knob that turns slowly: at most 1. */
  frameValue?: number;
}

export interface BarPosition {
  unique: string;
  value: number;
}

/** Removes rounding errors: steps such as 0.1 have no exact sum. */
const withoutNoise = (value: number) => Number(value.toPrecision(12));

const roundAwayFromZero = (value: number) => Math.sign(value) * Math.round(Math.abs(value));

/** Gives the change as a multiple of the step. The slightest turn is one step. */
export function roundKnobDelta(delta: number, step: number): number {
  const felt = Math.abs(delta) < step ? Math.sign(delta) * step : delta;
  return withoutNoise(Math.round(felt / step) * step);
}

/** Moves the value of each thing by the same amount. */
export function knobStepValue(
  { value: turn, frameValue }: Pick<MidiControlReport, 'value' | 'frameValue'>,
  attribute: BindFieldAttr,
): BindFieldAttr {
  const { min, max, step } = attribute;
  const isFraction = Math.abs(turn) < 1;
  const unit = isFraction ? Math.min(max - min, KNOB_RANGE_CAP) : step;
  let delta = roundKnobDelta(turn * unit, step);
  const isSlow = isFraction && frameValue !== undefined && Math.abs(frameValue) <= 1;
  if (isSlow && Math.abs(delta) > KNOB_FINE_STEP_CAP) {
    delta = Math.sign(delta) * (Math.floor(KNOB_FINE_STEP_CAP / step) * step || step);
  }
  return moveBy(attribute, delta, clamp(withoutNoise(attribute.value + delta), min, max));
}

/**
 * Sets all things to the value at which the fader stands. Where the attribute is relative, each moves by the same
 * amount.
 */
export function pushRodValue({ value: percent }: Pick<MidiControlReport, 'value'>, attribute: BindFieldAttr) {
  const { min, max, step, childrenValChangedType, children } = attribute;
  const steps = roundAwayFromZero(((max - min) * percent) / step / MIDI_PERCENT_SCALE);
  const value = clamp(withoutNoise(min + steps * step), min, max);
  if (childrenValChangedType === 'relative') return moveBy(attribute, value - attribute.value, value);
  return { ...attribute, value, children: children?.map((child) => ({ ...child, value })) };
}

function moveBy(attribute: BindFieldAttr, delta: number, value: number): BindFieldAttr {
  const { min, max, children } = attribute;
  const moved = children?.map((child) => ({ ...child, value: clamp(withoutNoise(child.value + delta), min, max) }));
  return { ...attribute, value, children: moved };
}

/** Gives the attribute with its new value, or unchanged when the control is neither a knob nor a fader. */
export function applyKnobPushValue(
  movement: Pick<MidiControlReport, 'type' | 'value' | 'frameValue'>,
  attribute: BindFieldAttr,
): BindFieldAttr {
  if (movement.type === ControlKind.knob) return knobStepValue(movement, attribute);
  if (movement.type === ControlKind.pushRod) return pushRodValue(movement, attribute);
  return attribute;
}

/** Where a fader has to stand for a value. In a range without any room it stands at the bottom. */
export function barPercent(value: number, max: number, min: number): number {
  const share = max > min ? (value - min) / (max - min) : 0;
  return clamp(roundAwayFromZero(share * MIDI_PERCENT_SCALE), 0, MIDI_PERCENT_SCALE);
}

export const toBarPosition = ({ unique, value, max, min }: BindFieldAttr): BarPosition => ({
  unique,
  value: barPercent(value, max, min),
});

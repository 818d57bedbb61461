// How the knob of a fader on the screen moves, and when it takes over the value that is bound to it. Places are parts
// of the knob's travel: 0 is the bottom, 1 the top.

import { clamp } from '../../../common/clamp';

/** The value at the end of the travel. */
export const FADER_VALUE_MAX = 4096;

const VALUE_PER_PERCENT = FADER_VALUE_MAX / 100;

/**
 * Up to which distance a value still counts as the one that the knob has set. That is little more than the one per cent
 * to which values are rounded, or the value would jump with the next movement.
 */
const REACH = 0.015;

/** The distance that counts while the hand is on the knob. It is larger, because the value may follow a little late. */
const REACH_IN_HAND = 0.08;

/** Gives the value for a place. Whole per cents count, so small movements give the same value. */
export function toFaderValue(place: number): number {
  // The product is rounded first, because it may lie just below the whole number that it stands for.
  const percent = Math.floor(Number((place * 100).toFixed(6)));
  return clamp(Math.trunc(percent * VALUE_PER_PERCENT), 0, FADER_VALUE_MAX);
}

/** Gives the percentage that a fader's value stands for. */
export const toFaderPercent = (value: number) => Math.round(value / VALUE_PER_PERCENT);

/**
 * The values that a drag hands over. One that has not changed is not handed over again, except at the ends of the
 * travel, where each movement counts.
 */
export class FaderHistory {
  private last: number | undefined;

  /** Begins at the place where the knob was taken. */
  constructor(place: number) {
    this.last = toFaderValue(place);
  }

  /** Gives the value to hand over, or nothing. The place may lie beyond the travel. */
  follow(place: number): number | undefined {
    const value = toFaderValue(place);
    const isAtEnd = place <= 0 || place > 1;
    const isNews = isAtEnd || value !== this.last;
    this.last = isAtEnd ? undefined : value;
    return isNews ? value : undefined;
  }
}

/** Whether the knob comes to the place of a value, or across it. From then on it moves the value without a jump. */
export function picksUp(from: number, to: number, percent: number): boolean {
  const place = percent / 100;
  return Math.min(from, to) <= place && place <= Math.max(from, to);
}

/** Whether a knob that has taken over the value still stands for it. */
export const isStillMet = (place: number, percent: number, isInHand: boolean) =>
  Math.abs(place - percent / 100) <= (isInHand ? REACH_IN_HAND : REACH);

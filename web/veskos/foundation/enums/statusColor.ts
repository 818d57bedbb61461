import { SignalState } from './interface';

/** The colour of a small dot that tells the state of a connector. */
export enum StatusColor {
  green = 1,
  gray = 2,
  red = 3,
}

/** Finds the colour for a state. Red means a signal that the device cannot show. */
export function getSignalColor(state: SignalState): StatusColor {
  if (state === SignalState.haveSignal) return StatusColor.green;
  return state === SignalState.superLoad ? StatusColor.red : StatusColor.gray;
}

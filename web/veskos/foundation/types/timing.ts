import type { THUMB_TIMING, TIMING } from '../../api/contract/records/commonShapes';
import type { Of } from '../../api/contract/records/shape';
import type { TimingCheckState } from '../enums/timing';

export type TimingAxis = Timing['horizontal'];
export type Timing = Of<typeof TIMING>;
export type ThumbTiming = Of<typeof THUMB_TIMING>;

/** The result of a timing check for one interface and one changed field. */
export interface BandwidthEstimate {
  interfaceId: number;
  tagName: number | string;
  state: TimingCheckState;
  currentBandwidth: number;
  maxBandwidth: number;
  /** The least allowed value of the changed field. */
  tagValueMin: number;
  tagValueMax: number;
  /** The allowed frame rates, in hertz times `scale`. */
  frame: { scale: number; max: number; value: number[] };
}

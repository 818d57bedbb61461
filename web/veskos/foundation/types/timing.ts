import type { EdidTimingStandard, InterlaceMode, TimingCheckState } from '../enums/timing';

/** The lengths of a timing, in pixels along a line or in lines down a frame. */
export interface TimingAxis {
  /** The length of the visible part. */
  addTime: number;
  frontPorch: number;
  sync: number;
  /** The polarity of the sync pulse: 1 is positive, 0 negative. */
  syncPolarity: number;
  totalTime: number;
}

export interface Timing {
  /** The frame rate in hertz, with decimals. */
  refresh: number;
  interlaced: InterlaceMode;
  standardType: EdidTimingStandard;
  horizontal: TimingAxis;
  vertical: TimingAxis;
  hBlank?: number;
}

/** The short form of a timing. An input without a signal has a size and rate of 0. */
export interface ThumbTiming {
  width: number;
  height: number;
  /** The frame rate in hertz, with decimals. Only the lists of rates count in hundredths. */
  frame: number;
  interlaced: InterlaceMode;
  standardType: EdidTimingStandard;
  hBlank?: number;
}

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

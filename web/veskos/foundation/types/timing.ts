import type { EdidTimingStandard, InterlaceMode, TimingCheckState } from '../enums/timing';

/** In pixels along a line, or in lines down a frame. */
export interface TimingAxis {
  /** The active length. */
  addTime: number;
  frontPorch: number;
  sync: number;
  /** 1 is positive, 0 negative. */
  syncPolarity: number;
  totalTime: number;
}

export interface Timing {
  /** In hertz, with decimals. */
  refresh: number;
  interlaced: InterlaceMode;
  standardType: EdidTimingStandard;
  horizontal: TimingAxis;
  vertical: TimingAxis;
  hBlank?: number;
}

/** The short form of a timing. An input without a signal has 0 for its size and rate. */
export interface ThumbTiming {
  width: number;
  height: number;
  /** In hertz, with decimals. Only the lists of rates count in hundredths. */
  frame: number;
  interlaced: InterlaceMode;
  standardType: EdidTimingStandard;
  hBlank?: number;
}

/** What a timing check says of one interface and one changed field. */
export interface BandwidthEstimate {
  interfaceId: number;
  tagName: number | string;
  state: TimingCheckState;
  currentBandwidth: number;
  maxBandwidth: number;
  /** The allowed range of the changed field. */
  tagValueMin: number;
  tagValueMax: number;
  /** The allowed rates, in hertz times `scale`. */
  frame: { scale: number; max: number; value: number[] };
}

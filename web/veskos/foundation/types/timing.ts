/*
 * Derives the timing types from the contract's shapes. An axis is typed after `horizontal`, so a
 * change there changes it too.
 */
import type { ESTIMATE } from '../../api/contract/interfaces/timing';
import type { THUMB_TIMING, TIMING } from '../../api/contract/records/commonShapes';
import type { Of } from '../../api/contract/records/shape';

export type TimingAxis = Timing['horizontal'];
export type Timing = Of<typeof TIMING>;
export type ThumbTiming = Of<typeof THUMB_TIMING>;
export type BandwidthEstimate = Of<typeof ESTIMATE>;

// An LED screen keeps step with a beat, and its picture may begin a little later than that: by whole lines and by
// pixels of a line.
import { isRecord } from '../../../common/isRecord';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { Timing } from '../../foundation/types/timing';

export enum PhaseOffsetType {
  absolute = 0,
  relative = 1,
}

export interface SyncPhase {
  syncLockType: GenlockSourceKind;
  phaseOffsetType: PhaseOffsetType;
  pixel: number;
  lineCount: number;
}

export interface PhaseLimits {
  pixel: { min: number; max: number; limit: number };
  lineCount: { max: number };
}

const NO_OFFSET: SyncPhase = {
  syncLockType: GenlockSourceKind.off,
  phaseOffsetType: PhaseOffsetType.absolute,
  pixel: 0,
  lineCount: 0,
};

/**
 * Reads a stored phase, which is as a form has sent it. A device may have none yet. The source is the one that the
 * device follows now: it may have been changed since the phase was sent.
 */
export const toSyncPhase = (stored: unknown, syncLockType: GenlockSourceKind): SyncPhase => ({
  ...NO_OFFSET,
  ...(isRecord(stored) && stored),
  syncLockType,
});

/** The largest offsets. An offset is always less than a whole frame, on each of the devices with these timings. */
export function getPhaseLimits(timings: readonly Pick<Timing, 'horizontal' | 'vertical'>[]): PhaseLimits {
  const lastOf = (axis: 'horizontal' | 'vertical') =>
    Math.max(Math.min(...timings.map((timing) => timing[axis].totalTime)) - 1, 0);
  const last = lastOf('horizontal');
  return { pixel: { min: 0, max: last, limit: last }, lineCount: { max: lastOf('vertical') } };
}

/** Takes the pixels past the end of a line to its beginning. In the last line there is no further one, so they stop. */
export function wrapPixel(pixel: number, lineCount: number, limits: PhaseLimits): number {
  const { min = 0, max, limit } = limits.pixel;
  if (pixel > max && lineCount === limits.lineCount.max) return limit;
  if (pixel < min) return max;
  return pixel > max ? min : pixel;
}

/** Gives the phase after a change. An absolute offset belongs to its beat, so another beat begins without one. */
export function changeSyncPhase(before: SyncPhase, change: Partial<SyncPhase>, limits: PhaseLimits): SyncPhase {
  const next = { ...before, ...change };
  const isOtherBeat = change.syncLockType !== undefined && change.syncLockType !== before.syncLockType;
  if (isOtherBeat && next.phaseOffsetType === PhaseOffsetType.absolute) return { ...next, pixel: 0, lineCount: 0 };
  if (change.pixel === undefined && change.lineCount === undefined) return next;
  const lineCount = Math.min(Math.max(next.lineCount, 0), limits.lineCount.max);
  return { ...next, lineCount, pixel: wrapPixel(next.pixel, lineCount, limits) };
}

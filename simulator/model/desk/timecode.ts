import {
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
  TimecodeSourceStatus,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { TimecodeRecord } from '../../../web/veskos/foundation/types/consoleSettings';
import type { Step } from '../transact';
import type { Timecode } from './sections';

const TICK_MS = 100;

const FRAMES_PER_SECOND: Record<TimecodeRate, number> = {
  [TimecodeRate.fps24]: 24,
  [TimecodeRate.fps25]: 25,
  [TimecodeRate.fps2997]: 29.97,
  [TimecodeRate.fps30]: 30,
};

/** Nothing is plugged into the timecode inputs, so only the generator has a signal. */
export function readTimecode(step: Step): TimecodeRecord {
  const { positionMs: _position, sinceMs: _since, revision: _revision, ...settings } = step.state.timecode;
  const hasSignal = settings.selectedSource === TimecodeSourceKind.GEN;
  return {
    ...settings,
    time: formatTime(getPositionMs(step), settings.fps),
    sourceStatus: hasSignal ? TimecodeSourceStatus.normal : TimecodeSourceStatus.noSignal,
  };
}

/** The generator goes on from where it is, unless the change moves it. It never leaves its range. */
export function changeTimecode(step: Step, change: Partial<Timecode>): void {
  const { timecode } = step.state;
  const before = readTimecode(step);
  Object.assign(timecode, { positionMs: getPositionMs(step), sinceMs: step.machine.now() }, change);
  timecode.positionMs = getPositionMs(step);
  timecode.revision++;
  if (isAtEnd(step)) timecode.state = TimecodePlayState.PAUSE;

  const after = readTimecode(step);
  step.report(null, DeviceReportTag.timecodeSettingTag, after);
  const isMoved = 'state' in change || 'positionMs' in change;
  if (isMoved || after.time !== before.time || after.sourceStatus !== before.sourceStatus) reportLiveTime(step);
  planTick(step);
}

export function parseTimeMs(time: string, fps: TimecodeRate): number {
  const [hours = 0, minutes = 0, seconds = 0, frames = 0] = time.split(':').map(Number);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000 + Math.ceil((frames * 1000) / FRAMES_PER_SECOND[fps]);
}

function formatTime(timeMs: number, fps: TimecodeRate): string {
  const frames = Math.floor(((timeMs % 1000) * FRAMES_PER_SECOND[fps]) / 1000);
  return `${new Date(timeMs).toISOString().slice(11, 19)}:${String(frames).padStart(2, '0')}`;
}

function getPositionMs({ state: { timecode }, machine }: Step): number {
  const { state, positionMs, sinceMs, startTime, endTime, fps } = timecode;
  const runMs = state === TimecodePlayState.PLAY ? machine.now() - sinceMs : 0;
  return Math.min(Math.max(positionMs + runMs, parseTimeMs(startTime, fps)), parseTimeMs(endTime, fps));
}

function isAtEnd(step: Step): boolean {
  const { endTime, fps } = step.state.timecode;
  return getPositionMs(step) === parseTimeMs(endTime, fps);
}

function reportLiveTime(step: Step): void {
  const { time, sourceStatus } = readTimecode(step);
  step.report(null, DeviceReportTag.timecodeTag, { time, sourceStatus });
}

/** A tick only reads, so a running generator does not have the state saved ten times a second. */
function planTick({ state: { timecode }, later }: Step): void {
  const { state, selectedSource, revision } = timecode;
  if (state !== TimecodePlayState.PLAY || selectedSource !== TimecodeSourceKind.GEN) return;
  later(TICK_MS, (then) => {
    if (then.state.timecode.revision !== revision) return;
    if (isAtEnd(then)) return changeTimecode(then, { state: TimecodePlayState.PAUSE });
    reportLiveTime(then);
    planTick(then);
  });
}

import {
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
  TimecodeSourceStatus,
} from '../../../web/veskos/foundation/enums/consoleSettings';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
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

/** The time of day at which every timecode from outside begins. */
const FIRST_OUTSIDE_MS = 10 * 3_600_000;

export function readTimecode(step: Step): TimecodeRecord {
  const { positionMs: _position, sinceMs: _since, signals, revision: _revision, ...settings } = step.state.timecode;
  const signal = signals[settings.selectedSource];
  const timeMs = signal ? FIRST_OUTSIDE_MS + step.machine.now() - signal.sinceMs : getPositionMs(step);
  return {
    ...settings,
    time: formatTime(timeMs, settings.fps),
    sourceStatus: hasSignal(step) ? TimecodeSourceStatus.normal : TimecodeSourceStatus.noSignal,
  };
}

/** Whether a timecode comes in. The generator always has one, and another source can run on after losing its own. */
function hasSignal({ state: { timecode } }: Step): boolean {
  const signal = timecode.signals[timecode.selectedSource];
  if (timecode.selectedSource === TimecodeSourceKind.GEN) return true;
  return signal !== undefined && (!signal.isLost || timecode.isKeepOutput === OnOff.on);
}

/** A timecode comes in at one of the inputs, or stops. */
export function changeSignal(step: Step, source: TimecodeSourceKind, isThere: boolean): void {
  const { signals } = step.state.timecode;
  const known = signals[source];
  // A timecode that comes back begins anew.
  const sinceMs = known && !(known.isLost && isThere) ? known.sinceMs : step.machine.now();
  changeTimecode(step, { signals: { ...signals, [source]: { sinceMs, isLost: !isThere } } });
}

/** Changes the timecode. The generator goes on from where it is, unless the change moves it, and stays in its range. */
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

/** Plans the next report of the running time. It only reads, so the state is not saved ten times a second. */
function planTick(step: Step): void {
  const { timecode } = step.state;
  const { state, selectedSource, revision } = timecode;
  const isGenerated = selectedSource === TimecodeSourceKind.GEN;
  if (isGenerated ? state !== TimecodePlayState.PLAY : !hasSignal(step)) return;
  step.later(TICK_MS, (then) => {
    if (then.state.timecode.revision !== revision) return;
    if (isGenerated && isAtEnd(then)) return changeTimecode(then, { state: TimecodePlayState.PAUSE });
    reportLiveTime(then);
    planTick(then);
  });
}

import { TimecodePlayState, TimecodeRate, TimecodeSourceKind, TimecodeSourceStatus } from '../enums/consoleSettings';
import { OnOff } from '../enums/screen';
import type { TimecodeRecord } from '../types/consoleSettings';
import { createAtom } from './atom';

/** The settings of the console's timecode. Their time is that of the last change, so it is soon out of date. */
export const timecodeSettingsState = createAtom<TimecodeRecord>('timecode-settings', {
  selectedSource: TimecodeSourceKind.GEN,
  time: '',
  captureTime: '',
  state: TimecodePlayState.PLAY,
  startTime: '',
  endTime: '',
  userBit: '',
  fps: TimecodeRate.fps30,
  sourceStatus: TimecodeSourceStatus.normal,
  isFrameDisplay: OnOff.off,
  isKeepOutput: OnOff.off,
});

/** The part of the timecode that changes ten times a second. It is separate, so that only its digits are drawn anew. */
export const timecodeLiveState = createAtom<Pick<TimecodeRecord, 'time' | 'sourceStatus'>>('timecode-live', {
  time: '',
  sourceStatus: TimecodeSourceStatus.normal,
});

/** Stores a whole record. Its time counts only when it is another one, since the live time has gone on since the last. */
export function setTimecode(record: TimecodeRecord): void {
  const { time, sourceStatus } = timecodeSettingsState.get();
  timecodeSettingsState.set(record);
  if (record.time !== time || record.sourceStatus !== sourceStatus)
    timecodeLiveState.set({ time: record.time, sourceStatus: record.sourceStatus });
}

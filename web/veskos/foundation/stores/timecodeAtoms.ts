import { TimecodePlayState, TimecodeRate, TimecodeSourceKind, TimecodeSourceStatus } from '../enums/consoleSettings';
import { OnOff } from '../enums/screen';
import type { TimecodeRecord } from '../types/consoleSettings';
import { createAtom } from './atom';

/** The settings of the console's timecode. Their time is that of the last change of a setting, and soon an old one. */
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

/** What changes ten times a second while the timecode runs. It stands alone, so that only its digits are drawn anew. */
export const timecodeLiveState = createAtom<Pick<TimecodeRecord, 'time' | 'sourceStatus'>>('timecode-live', {
  time: '',
  sourceStatus: TimecodeSourceStatus.normal,
});

/** Takes on a whole record, which is as new as the live time. */
export function setTimecode(record: TimecodeRecord): void {
  timecodeSettingsState.set(record);
  timecodeLiveState.set({ time: record.time, sourceStatus: record.sourceStatus });
}

import { TimecodeRate, TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';

export const TIMECODE_SOURCE_OPTIONS = [
  { label: 'LTC', value: TimecodeSourceKind.LTC, color: '#1D3056' },
  { label: 'MTC', value: TimecodeSourceKind.MTC, color: '#174049' },
  { label: 'USB MIDI', value: TimecodeSourceKind.USB, color: '#302952' },
  { label: 'GEN', value: TimecodeSourceKind.GEN, color: '#403B2A' },
] as const;

export const TIMECODE_FPS_OPTIONS = [
  { label: '24 Hz', value: TimecodeRate.fps24 },
  { label: '25 Hz', value: TimecodeRate.fps25 },
  { label: '29.97 Hz', value: TimecodeRate.fps2997 },
  { label: '30 Hz', value: TimecodeRate.fps30 },
] as const;

/** The number of frames in a second. */
export const TIMECODE_FPS_TABLE: Readonly<Record<TimecodeRate, number>> = {
  [TimecodeRate.fps24]: 24,
  [TimecodeRate.fps25]: 25,
  [TimecodeRate.fps2997]: 29.97,
  [TimecodeRate.fps30]: 30,
};

import { PtzKeyCode, TimeCodeCommandCode } from '../enums/commands';

/** The desk keys that belong to a tab of the console's settings. While these are open, a press shows its tab. */
export const TIMECODE_FUNCTIONS: readonly number[] = [
  TimeCodeCommandCode.startTimeCode,
  TimeCodeCommandCode.resetTimeCode,
  TimeCodeCommandCode.timeCodePutSourec,
  TimeCodeCommandCode.timeCodePutFPS,
];

export const PTZ_FUNCTIONS: readonly number[] = [
  PtzKeyCode.ptzUp,
  PtzKeyCode.ptzDown,
  PtzKeyCode.ptzLeft,
  PtzKeyCode.ptzRight,
  PtzKeyCode.ptzPreset1,
  PtzKeyCode.ptzPresetApply1,
  PtzKeyCode.ptzPreset2,
  PtzKeyCode.ptzPresetApply2,
  PtzKeyCode.savePresetPositon,
];

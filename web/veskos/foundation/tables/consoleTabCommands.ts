import { PtzKeyCode, TimeCodeCommandCode } from '../enums/commands';

/** The keys of the desk whose work shows in a tab of the console's settings. A page that is open there follows them. */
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

import { create } from 'zustand';
import { MixedSwitchState } from '../enums/editor';
import { OnOff } from '../enums/screen';

interface ScreenFuncStatus {
  ftbStatus: MixedSwitchState;
  frzStatus: MixedSwitchState;
  tbarShow: boolean;
  screenPreview: { enable: OnOff; mix: boolean };
  /** The screens on which the last press of freeze or black was to end it. One of their devices may not have followed. */
  releasedScreens: readonly string[];
}

/** The states of the screen toolbar. */
export const screenFuncStatusStore = create<ScreenFuncStatus>(() => ({
  ftbStatus: MixedSwitchState.unopen,
  frzStatus: MixedSwitchState.unopen,
  tbarShow: false,
  screenPreview: { enable: OnOff.off, mix: false },
  releasedScreens: [],
}));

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
  /** Whether the freeze button is disabled. This field and the next two also apply to the keys of the desk. */
  frzDisabledValue: boolean;
  matchPGMDisabled: boolean;
  bottomToolbarDisabled: boolean;
}

/** The states of the screen toolbar, and which of its functions are switched off. */
export const screenFuncStatusStore = create<ScreenFuncStatus>(() => ({
  ftbStatus: MixedSwitchState.unopen,
  frzStatus: MixedSwitchState.unopen,
  tbarShow: false,
  screenPreview: { enable: OnOff.off, mix: false },
  releasedScreens: [],
  frzDisabledValue: false,
  matchPGMDisabled: false,
  bottomToolbarDisabled: false,
}));

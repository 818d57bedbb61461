import { create } from 'zustand';
import { MixedSwitchState } from '../enums/editor';
import { OnOff } from '../enums/screen';

interface ScreenFuncStatus {
  ftbStatus: MixedSwitchState;
  frzStatus: MixedSwitchState;
  tbarShow: boolean;
  screenPreview: { enable: OnOff; mix: boolean };
  /** These three also hold for the keys of the desk. */
  frzDisabledValue: boolean;
  matchPGMDisabled: boolean;
  bottomToolbarDisabled: boolean;
}

/** What the screen toolbar shows, and what it has switched off. */
export const screenFuncStatusStore = create<ScreenFuncStatus>(() => ({
  ftbStatus: MixedSwitchState.unopen,
  frzStatus: MixedSwitchState.unopen,
  tbarShow: false,
  screenPreview: { enable: OnOff.off, mix: false },
  frzDisabledValue: false,
  matchPGMDisabled: false,
  bottomToolbarDisabled: false,
}));

import { create } from 'zustand';
import type { Release } from '../../device/screenRules/commonState';
import { MixedSwitchState } from '../enums/editor';
import { OnOff } from '../enums/screen';

interface ScreenFuncStatus {
  ftbStatus: MixedSwitchState;
  frzStatus: MixedSwitchState;
  tbarShow: boolean;
  screenPreview: { enable: OnOff; mix: boolean };
  /** The last presses that were to end a hold, such as freeze or preview, while some device has not followed. */
  releases: readonly Release[];
}

/** The states of the screen toolbar. */
export const screenFuncStatusStore = create<ScreenFuncStatus>(() => ({
  ftbStatus: MixedSwitchState.unopen,
  frzStatus: MixedSwitchState.unopen,
  tbarShow: false,
  screenPreview: { enable: OnOff.off, mix: false },
  releases: [],
}));

import type { OnOff } from '../../foundation/enums/screen';
import type { SwitchEffect } from '../../foundation/types/preset';
import { useEditorStore } from '../../layers/layerEditorStore';
import { applyScreenFreeze, applyScreenFtb } from '../../scenes/switching/holdScreens';
import { moveTBar } from '../../scenes/switching/moveTBar';
import { setScreenPreview } from '../../scenes/switching/screenPreview';
import { cutScreens, matchProgramme, takeWithProjectEffect } from '../../scenes/switching/switchScreens';
import { refreshScreenBlockList } from '../../scenes/switching/tbarState';

/** The actions of the switching block. Each asks by itself whether it may, and tells the operator why not. */
export const screenBarActions = {
  /** The time is in milliseconds. */
  onTimeChange(change: Partial<SwitchEffect>) {
    const { switchEffect, setSwitchEffect } = useEditorStore.getState();
    setSwitchEffect({ ...switchEffect, ...change });
  },
  /** It travels with each cut and take. */
  onSwap: ({ enable }: { enable: OnOff }) => useEditorStore.getState().setEnableSwap(enable),
  onScreenCut: cutScreens,
  onScreenTake: takeWithProjectEffect,
  onScreenMatch: matchProgramme,
  onScreenTBar: moveTBar,
  /** The hand has let go of the T-bar. */
  onTBarStatus: () => refreshScreenBlockList(),
  onScreenFrz: ({ freeze }: { freeze: OnOff }) => applyScreenFreeze(freeze),
  onScreenFtb: ({ enable }: { enable: OnOff }) => applyScreenFtb(enable),
  onScreenPreview: ({ enable }: { enable: OnOff }) => setScreenPreview(enable),
};

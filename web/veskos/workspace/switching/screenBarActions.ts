import type { OnOff } from '../../foundation/enums/screen';
import type { SwitchEffect } from '../../foundation/types/preset';
import { useEditorStore } from '../../layers/layerEditorStore';
import { pressBlack, pressFreeze } from '../../scenes/switching/holdScreens';
import { moveTBar } from '../../scenes/switching/moveTBar';
import { pressPreview } from '../../scenes/switching/screenPreview';
import { findSettingObstacle } from '../../scenes/switching/switchObstacles';
import { cutScreens, matchProgramme, takeWithProjectEffect } from '../../scenes/switching/switchScreens';
import { getSwitchTargets } from '../../scenes/switching/switchTargets';
import { refreshScreenBlockList } from '../../scenes/switching/tbarState';
import { reportAction } from '../../scenes/switching/tellOperator';

/** The actions of the switching block. Each looks for obstacles itself, and tells the operator of them. */
export const screenBarActions = {
  /** Changes the effect or its time, which is in milliseconds. */
  onTimeChange(change: Partial<SwitchEffect>) {
    const { switchEffect, setSwitchEffect } = useEditorStore.getState();
    setSwitchEffect({ ...switchEffect, ...change });
  },
  /** Switches swap. It is sent with each cut and take. */
  onSwap({ enable }: { enable: OnOff }) {
    const screens = getSwitchTargets();
    const isBarred = reportAction('swap', screens).isBarred(() => findSettingObstacle(screens));
    if (!isBarred) useEditorStore.getState().setEnableSwap(enable);
  },
  onScreenCut: cutScreens,
  onScreenTake: takeWithProjectEffect,
  onTakeScreen: takeWithProjectEffect,
  onScreenMatch: matchProgramme,
  onScreenTBar: moveTBar,
  /** Reads the state of the T-bar again when the hand has let go of it. */
  onTBarStatus: () => refreshScreenBlockList(),
  onScreenFrz: () => pressFreeze(),
  onScreenFtb: () => pressBlack(),
  onScreenPreview: () => pressPreview(),
};

// The desk's keys for what can stand beside the console: the companion of this computer, and the multiviewer.
import type { ShellMessage } from '../../../../core/back/bridgeProtocol';
import { splitLayoutStore } from '../../foundation/stores/splitLayout';
import {
  closeCompanionSplitLayout,
  closeMvrSplitLayout,
  closeSettingWindow,
  hasSplitLayout,
  showCompanionPane,
  showMvrPane,
} from '../hardware/splitLayout';
import { awaitAbsence } from '../windows/windowPresence';
import { openCompanionWindow, setCompanionSwitchState } from './companionConsole';

/** The setting window has opened. */
const SETTING_READY: (typeof ShellMessage)['companionReady'] = 'companion-ready';

/** Opens the companion's own page, or closes it. The larger consoles give it half of their screen. */
export function switchCompanion(isOn: boolean): void {
  setCompanionSwitchState(isOn);
  if (!hasSplitLayout()) {
    if (isOn) openCompanionWindow();
    else closeSettingWindow();
  } else if (isOn) showCompanionPane('companion key');
  else closeCompanionSplitLayout('companion key');
}

/** Only the larger consoles have a place for the multiviewer. */
export function switchMvr(): void {
  if (!hasSplitLayout()) return;
  if (splitLayoutStore.getState().source.mvr) closeMvrSplitLayout('mvr key');
  else {
    setCompanionSwitchState(false);
    showMvrPane('mvr key');
  }
}

/** The operator can also close the companion's window by its own button. Gives the function that ends it. */
export function followSettingWindow(): () => void {
  let stopWaiting = () => {};
  const stopListening = globalThis.window?.desktopBridge?.msg(SETTING_READY, () => {
    stopWaiting();
    stopWaiting = awaitAbsence('companion-setting', () => switchCompanion(false));
  });
  return () => {
    stopListening?.();
    stopWaiting();
  };
}

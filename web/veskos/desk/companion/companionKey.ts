// The desk's keys for what can stand beside the console's page: the companion of this computer, and the multiviewer.
import type { ShellMessage } from '../../../../core/back/bridgeProtocol';
import { repeatChange } from '../../api/changes/repeatChange';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { sendKeyCommand } from '../../api/endpoints/stationRequests';
import { FuncCommandCode } from '../../foundation/enums/commands';
import { splitLayoutStore } from '../../foundation/stores/splitLayout';
import { stopAll } from '../../foundation/utils/stopAll';
import {
  closeCompanionSplitLayout,
  closeMvrSplitLayout,
  closeSettingWindow,
  hasSplitLayout,
  showCompanionPane,
  showMvrPane,
  takeOverMvrPane,
} from '../hardware/splitLayout';
import { awaitAbsence, isPresent } from '../windows/windowPresence';
import { companionSwitchAtom, openCompanionWindow, setCompanionSwitchState } from './companionConsole';

/** The shell's notice that the setting window has opened. */
const SETTING_READY: (typeof ShellMessage)['companionReady'] = 'companion-ready';

/** Opens the companion's own page, or closes it. The larger consoles give it half of their screen. */
export function switchCompanion(isOn: boolean): void {
  setCompanionSwitchState(isOn);
  if (!hasSplitLayout()) {
    if (isOn) void openCompanionWindow();
    else closeSettingWindow();
  } else if (isOn) showCompanionPane('companion key');
  else closeCompanionSplitLayout('companion key');
}

/**
 * Has the desk put out its companion key, which it lights by itself from one press to the next. Without this, the next
 * press would only close what is closed already.
 */
export async function putOutKey(): Promise<void> {
  if (!companionSwitchAtom.get()) return;
  setCompanionSwitchState(false);
  const send = () => sendKeyCommand({ index: 0, command: FuncCommandCode.companionSwitchOff }, OWN_DESK);
  await repeatChange(send, { isStillMeant: () => !companionSwitchAtom.get() });
}

/** Opens or closes the multiviewer beside the console. Only the larger consoles have a place for it. */
export function switchMvr(): void {
  if (!hasSplitLayout()) return;
  if (splitLayoutStore.getState().source.mvr) closeMvrSplitLayout('mvr key');
  else {
    void putOutKey();
    showMvrPane('mvr key');
  }
}

/**
 * Follows the companion's window, which the operator can also close by its own button. What has outlived a reload of
 * this page is taken over, be it that window or the multiviewer in its place. Gives the function that ends it.
 */
export function followSettingWindow(): () => void {
  const bridge = globalThis.window?.desktopBridge;
  if (!bridge) return () => {};
  let stopWaiting = () => {};
  let isStopped = false;
  function awaitClosing(): void {
    stopWaiting();
    stopWaiting = awaitAbsence('companion-setting', () => {
      void putOutKey();
      switchCompanion(false);
    });
  }
  void isPresent('companion-setting').then((isThere) => {
    if (isStopped) return;
    if (!isThere) return void takeOverMvrPane();
    switchCompanion(true);
    awaitClosing();
  });
  return stopAll(
    () => {
      isStopped = true;
      stopWaiting();
    },
    bridge.msg(SETTING_READY, awaitClosing),
    // When the key has closed the window, its closing is no longer waited for: the key may open the next one before
    // this one is gone.
    companionSwitchAtom.subscribe((isOn) => {
      if (!isOn) stopWaiting();
    }),
  );
}

import { create } from 'zustand';
import type { CompanionWindowType } from '../../../../core/back/companionWindow';
import { newestOnly } from '../../../common/newestOnly';
import { toast } from '../../../kit/toast/toast';
import type { RequestOptions } from '../../api/client/send';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { deviceReportBus } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { CompanionConsoleState } from '../../foundation/enums/deskConfig';
import { formatMessage } from '../../foundation/messages/lookup';
import { DBManager } from '../../foundation/storage/dbManager';
import { createAtom } from '../../foundation/stores/atom';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** The desk's key for the companion. A configuration keeps with it what the companion shows. */
export const COMPANION_CONSOLE_KEY_MODE = ConsoleKeyCode.companionPlugin;

const STORAGE_KEY = 'companionConsoleState';
const SETTING: CompanionWindowType.COMPANION_SETTING = 'companionSetting' as CompanionWindowType.COMPANION_SETTING;

interface CompanionConsole {
  companionConsoleUIState: CompanionConsoleState;
  setCompanionConsoleUIState(state: CompanionConsoleState): void;
}

/** Whether the companion stands on the console's screen. @owner page */
export const useCompanionConsoleStore = create<CompanionConsole>((set) => ({
  companionConsoleUIState: CompanionConsoleState.close,
  setCompanionConsoleUIState: (companionConsoleUIState) => set({ companionConsoleUIState }),
}));

/** Takes over the state from the last run of the page, and then follows it. Gives the function that ends it. */
export function followCompanionConsoleState(): () => void {
  const { setCompanionConsoleUIState } = useCompanionConsoleStore.getState();
  let isNewest = false;
  void DBManager.getInstance()
    .getItem(STORAGE_KEY)
    .then((stored) => {
      if (typeof stored === 'number' && !isNewest) setCompanionConsoleUIState(stored);
    });
  return deviceReportBus.on('companion-state', ({ keyStatus }) => {
    isNewest = true;
    setCompanionConsoleUIState(keyStatus);
  });
}

/** Shows or hides the companion by each new configuration of the desk. Until then the operator's own choice holds. */
export const followConfiguredState = (): (() => void) =>
  useConsoleConfigStore.subscribe(({ activeConfig: now }, { activeConfig: before }) => {
    if (!now || !before || now.configID === before.configID) return;
    void getReqGetCompanionConsoleState(now.configID, getDeskAddressee());
  });

/** What decides about the companion. A late answer must not undo what was decided after its question. */
const decisions = newestOnly();

/** Reads from a configuration of the desk what the companion shows. Without an answer everything stays. */
export async function getReqGetCompanionConsoleState(configID: number, desk?: RequestOptions): Promise<void> {
  const isNewest = decisions.begin();
  const reply = await fetchCustomKeyConfig({ configID }, desk);
  if (!isSuccess(reply) || !isNewest()) return;
  const companion = reply.data.keyFuncList?.find(({ keyMode }) => keyMode === COMPANION_CONSOLE_KEY_MODE);
  await storeState(companion?.keyStatus ?? CompanionConsoleState.close);
}

async function storeState(keyStatus: CompanionConsoleState): Promise<void> {
  decisions.begin();
  useCompanionConsoleStore.getState().setCompanionConsoleUIState(keyStatus);
  await DBManager.getInstance().setItem(STORAGE_KEY, keyStatus);
  deviceReportBus.emit('companion-state', { keyStatus });
}

export const isCompanionConsoleShown = (state: CompanionConsoleState) => state !== CompanionConsoleState.close;

/** Whether the console offers the keys of its desk on its own screen. */
export const companionConsoleChoice = {
  isOn: () => isCompanionConsoleShown(useCompanionConsoleStore.getState().companionConsoleUIState),
  subscribe: useCompanionConsoleStore.subscribe,
  toggle: () =>
    void storeState(companionConsoleChoice.isOn() ? CompanionConsoleState.close : CompanionConsoleState.open),
};

/** Whether the keys are unfolded below the page. */
export const isCompanionConsoleOpenAtom = createAtom('companion-console-open', false);

/** Whether the companion is switched on. Its window is told when it opens. */
export const companionSwitchAtom = createAtom('companion-switch', false);

export function setCompanionSwitchState(isOn: boolean): void {
  if (companionSwitchAtom.get() !== isOn) companionSwitchAtom.set(isOn);
}

interface CompanionOpening {
  isCompanionTag?: CompanionWindowType;
  /** The place of the window in pixels. `width` and `height` say how large it is. */
  x?: number;
  y?: number;
  width?: number;
  height?: number;
}

/** Shows the window of this kind, or brings it forward. Without a kind it is that of the settings. */
export async function openCompanionWindow({
  isCompanionTag = SETTING,
  ...place
}: CompanionOpening = {}): Promise<void> {
  const runtime = ConfigManage.getCfg()?.runtime;
  const request = { ...place, isCompanionTag, companionSwitch: companionSwitchAtom.get(), runtime };
  const failure = await window.desktopBridge?.openCompanion(request).catch((error: unknown) => error);
  if (failure) toast.error(formatMessage({ id: 'common.operationFailed' }));
}

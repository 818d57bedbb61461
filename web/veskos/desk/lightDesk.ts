import { isEqual } from '../../common/isEqual';
import { type Failure, failedReply } from '../api/client/serviceReply';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../api/stores/miniControlStore';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { keepLoaded } from '../device/project/projectLoads';
import { deviceReportBus, listenToServiceReports } from '../device/reports/reportBus';
import { ConfigManage, cfg } from '../foundation/config/runtimeConfig';
import { FuncKeyState } from '../foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../foundation/enums/desk';
import { KeyStateCode } from '../foundation/enums/deskKeys';
import { ConsoleStatusTag, DataChangeCommandTag, VirtualConsoleTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { OnOff } from '../foundation/enums/screen';
import { windowStorage } from '../foundation/storage/pageStorage';
import { watchFields } from '../foundation/stores/storeFields';
import type { PanelFuncRecord } from '../foundation/types/businessSnapshot';
import type { CustomConfig } from '../foundation/types/deskConfig';
import type { KeyBizState } from '../foundation/types/deskKeys';
import type { PageReport } from '../foundation/types/pageReport';
import { stopAll } from '../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { WorkerMessageType } from '../worker/protocol';
import { isCompanionConsoleOpenAtom } from './companion/companionConsole';
import {
  fetchActiveConfig,
  hasActiveConfigChanged,
  nameDeskModel,
  storeActiveConfig,
} from './configuration/activeConfig';
import {
  fetchActiveHabit,
  type LoadedHabit,
  refreshActiveHabitPositions,
  storeLoadedHabit,
} from './configuration/activeHabit';
import { getDeskAddressee } from './configuration/deskAddressee';
import { followDeskConfig } from './configuration/followDeskConfig';
import { isOrlanMiniBoundToProjectSwitcher } from './hardware/isOrlanMiniBoundToProjectSwitcher';
import { dropDesk, isDeskKnown, noteDesk } from './knownDesk';
import { mirrorPanel } from './mirror/mirrorPanel';
import { getConsoleType } from './resolveConsoleType';
import { useBizModelStore } from './stores/bizModelStore';
import { useConsoleConfigStore } from './stores/consoleConfigStore';
import { listenToVirtual, rejoinDeskWindow } from './windows/windowMessengers';

/**
 * The entry in the page's storage while the panel is locked. A desk tells that only with the press of its key. The lock
 * outlasts projects, configurations, this page and its workers, but no restart of the service or the desk.
 */
const PANEL_LOCKED_KEY = 'vesko:desk-panel-locked';

const readPanelLock = () => (windowStorage.getItem(PANEL_LOCKED_KEY) === null ? OnOff.off : OnOff.on);

function notePanelLock(lock: OnOff): void {
  if (lock === OnOff.on) windowStorage.setItem(PANEL_LOCKED_KEY, 'true');
  else windowStorage.removeItem(PANEL_LOCKED_KEY);
}

/** Finds the lock key among the keys that the service has told. */
function findLockKey(keys: readonly KeyBizState[] | undefined): KeyBizState | undefined {
  const entries = useConsoleConfigStore.getState().activeConfig?.areaList.flatMap(({ keyList }) => keyList);
  const lock = entries?.find(({ keyMode }) => keyMode === ConsoleKeyCode.lockpanel);
  return keys?.find(({ key }) => key === lock?.keyCode);
}

/**
 * Lights the desk. It is sent everything when it or its window says that it is ready, and again for another project and
 * after a lost connection. A small console that works for this computer gets the show from the same source. Until there
 * is one of them, nothing is prepared. Gives the function that ends it.
 */
export function lightDesk(bridge: ConsoleWorkerBridge): () => void {
  let stopLoading: (() => void) | undefined;
  let stopFeeding: (() => void) | undefined;

  function endFeeding(): void {
    stopFeeding?.();
    stopFeeding = undefined;
  }

  const listFuncKeys = ({ keyFuncList = [] }: CustomConfig): PanelFuncRecord[] =>
    keyFuncList.map(({ keyMode }) => ({
      funcId: keyMode,
      funcName: ConsoleKeyCode[keyMode] ?? '',
      state: keyMode === ConsoleKeyCode.lockpanel ? readPanelLock() : FuncKeyState.off,
    }));

  function setReady(isReady: boolean): void {
    useBizModelStore.getState().setIsVirtualConsoleReady(isReady);
    bridge.sendBizData(ConsoleStatusTag.isVirtualConsoleReady, isReady);
  }

  function sendAll(config: CustomConfig, habit: LoadedHabit): void {
    // The worker has to know first whether there are knobs, so that a panel that is open already is bound to them.
    storeActiveConfig(config);
    setReady(true);
    bridge.sendDataChangeCommand(DataChangeCommandTag.funcListTag, listFuncKeys(config));
    storeLoadedHabit(habit);
    endFeeding();
    stopFeeding = mirrorPanel(bridge);
    bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
  }

  async function load(identify: string, isCurrent: () => boolean): Promise<Failure | undefined> {
    useConsoleConfigStore.setState({ consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }) });
    const config = await fetchActiveConfig();
    if ('code' in config) return config;
    const habit = await fetchActiveHabit(config.configID, identify, getDeskAddressee());
    if ('code' in habit) return habit;
    if (!isCurrent()) return undefined;
    // Another configuration has come into use since. The page has it already, and would fall back to the one before.
    if (hasActiveConfigChanged()) return load(identify, isCurrent);
    if (!habit.habit) return failedReply('the desk has no habit');
    sendAll(config, habit);
    return nameDeskModel(config);
  }

  function syncAllData(): void {
    stopLoading?.();
    stopLoading = keepLoaded({
      load,
      clear() {
        endFeeding();
        // Only the store of the window is told. The worker still has to put out the lights of a true desk.
        useBizModelStore.getState().setIsVirtualConsoleReady(false);
      },
    });
  }

  let hasWindow = false;
  const hasDesk = () => isCompanionConsoleOpenAtom.get() || isDeskKnown();
  if (hasDesk()) syncAllData();

  function leaveDark(): void {
    if (hasDesk() || hasWindow) return;
    stopLoading?.();
    endFeeding();
    setReady(false);
    feedSmallConsoles();
  }

  /** Sends the show to the small consoles. Where there is a desk, that happens already or will soon. */
  function feedSmallConsoles(): void {
    if (hasDesk() || hasWindow) return;
    const isNeeded = Object.keys(OrlanMiniControlModel.getState().miniBindingConfigMap).some(
      isOrlanMiniBoundToProjectSwitcher,
    );
    if (!isNeeded) endFeeding();
    else stopFeeding ??= mirrorPanel(bridge);
  }
  feedSmallConsoles();

  /**
   * Tells the small consoles everything after a lost connection. Nobody has heard what their keys have changed there
   * meanwhile. Where there is a desk, they are told together with it.
   */
  function tellSmallConsolesAgain(): void {
    if (!stopFeeding || hasDesk() || hasWindow) return;
    bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
  }

  /**
   * Whether the service may have restarted and forgotten the lock. It greets each new connection with what all keys show.
   */
  let isLockDoubted = false;

  const stopListening = stopAll(
    bridge.listen(({ type }) => {
      if (type !== WorkerMessageType.SyncAllDataToConsole) return;
      notePanelLock(OnOff.off);
      noteDesk();
      syncAllData();
    }),
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]() {
        hasWindow = true;
        syncAllData();
      },
      [VirtualConsoleTag.virtualConsoleClose]() {
        hasWindow = false;
        leaveDark();
      },
      [VirtualConsoleTag.resetKeysStateTag]() {
        const { activeConfig } = useConsoleConfigStore.getState();
        bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
        return activeConfig && nameDeskModel(activeConfig);
      },
      [VirtualConsoleTag.habitPositionsTag]: ({ habitId, projectId, miniSn }) =>
        miniSn ? deviceReportBus.emit('mini-habit', miniSn) : refreshActiveHabitPositions(habitId, projectId),
    }),
    isCompanionConsoleOpenAtom.subscribe((isOpen) => (isOpen ? syncAllData() : leaveDark())),
    followDeskConfig(),
    deviceReportBus.on('lock-panel', ({ enable }) => notePanelLock(enable)),
    listenToServiceReports({
      [DeviceReportTag.keysStateTag]({ protocolData: keys, protocolHeader }: PageReport<KeyBizState[]>) {
        // A small console signs its reports, which are about keys of its own.
        const lock = isLockDoubted && !protocolHeader?.sn ? findLockKey(keys) : undefined;
        if (!lock) return;
        isLockDoubted = false;
        notePanelLock(lock.state === KeyStateCode.active ? OnOff.on : OnOff.off);
      },
    }),
    serviceConnectionAtom.subscribe(({ state }) => {
      if (state === 'lost') isLockDoubted = true;
      if (state === 'connected') tellSmallConsolesAgain();
    }),
    watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], feedSmallConsoles),
    watchFields(useDeviceListStore, ['deviceList'], feedSmallConsoles),
    useConsoleConfigStore.subscribe(({ activeConfig: config }, { activeConfig: before }) => {
      if (config === before || !stopFeeding || !config || !before) return;
      const keys = listFuncKeys(config);
      // The same functions are not sent again, because the worker would forget which of them are on.
      if (!isEqual(keys, listFuncKeys(before))) bridge.sendDataChangeCommand(DataChangeCommandTag.funcListTag, keys);
    }),
    // The function keys follow a new habit. What has changed with that is sent first.
    deviceReportBus.on('habit-loaded', () =>
      setTimeout(() => bridge.sendDataChangeCommand(DataChangeCommandTag.clearDataChangeBodyDataTag, undefined)),
    ),
  );
  // A window that is open already is asked to say again that it is ready.
  rejoinDeskWindow();

  return () => {
    stopListening();
    stopLoading?.();
    endFeeding();
  };
}

export function forgetDesk(): void {
  dropDesk();
  notePanelLock(OnOff.off);
}

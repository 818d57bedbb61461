import { keepLoaded } from '../device/project/projectLoads';
import { ConfigManage, cfg } from '../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../foundation/config/runtimeGroups';
import { ConsoleStatusTag, DataChangeCommandTag, VirtualConsoleTag } from '../foundation/enums/messages';
import { windowStorage } from '../foundation/storage/pageStorage';
import type { CustomConfig } from '../foundation/types/deskConfig';
import { stopAll } from '../foundation/utils/stopAll';
import { loadDefaultBindEvents } from '../sync/knobs/chooseControls';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type { ActiveConfigMidiInfo } from '../worker/modelTypes';
import { WorkerMessageType } from '../worker/protocol';
import { feedPanel } from './feeders/feedPanel';
import { type DeskSetup, loadDeskSetup } from './loadDeskSetup';
import { getConsoleType } from './resolveConsoleType';
import { useBizModelStore } from './stores/bizModelStore';
import { useConsoleConfigStore } from './stores/consoleConfigStore';
import { crossWindowMessenger, listenToVirtual } from './windows/windowMessengers';

/** A desk says only once that it is there. After a reload of the page its lights must not stand still. */
const DESK_KNOWN_KEY = 'vesko:desk-known';

/**
 * Sends the desk everything when it or its window says that it is ready, and again for another project and after a lost
 * connection. Until there is one of them, nothing is prepared. Gives the function that ends it.
 */
export function lightDesk(bridge: ConsoleWorkerBridge): () => void {
  let stopLoading: (() => void) | undefined;
  let stopFeeding: (() => void) | undefined;

  function setReady(isReady: boolean): void {
    useBizModelStore.getState().setIsVirtualConsoleReady(isReady);
    bridge.sendBizData(ConsoleStatusTag.isVirtualConsoleReady, isReady);
  }

  function sendAll({ config, funcList, habit }: DeskSetup): void {
    // Whether there are knobs has to be known first, so that a panel that is open already is bound to them.
    useConsoleConfigStore.setState({
      consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }),
      activeConfigMidiInfo: readMidiInfo(config),
    });
    setReady(true);
    bridge.sendDataChangeCommand(DataChangeCommandTag.funcListTag, funcList);
    useConsoleConfigStore.setState({ activeConfig: config, activeHabitConfig: habit });
    stopFeeding?.();
    stopFeeding = feedPanel(bridge);
    bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
  }

  function syncAllData(): void {
    stopLoading?.();
    stopLoading = keepLoaded({
      async load(identify, isCurrent) {
        const setup = await loadDeskSetup(identify);
        if ('code' in setup) return setup;
        if (isCurrent()) sendAll(setup);
        return undefined;
      },
      clear: () => stopFeeding?.(),
    });
  }

  const hasDesk = () =>
    isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime) || windowStorage.getItem(DESK_KNOWN_KEY) !== null;
  if (hasDesk()) syncAllData();

  const stopListening = stopAll(
    bridge.listen(({ type }) => {
      if (type !== WorkerMessageType.SyncAllDataToConsole) return;
      windowStorage.setItem(DESK_KNOWN_KEY, 'true');
      syncAllData();
    }),
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]: syncAllData,
      [VirtualConsoleTag.virtualConsoleClose]() {
        if (hasDesk()) return;
        stopLoading?.();
        stopFeeding?.();
        setReady(false);
      },
      [VirtualConsoleTag.resetKeysStateTag]: () =>
        bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined),
    }),
  );
  // A window that is open already says again that it is ready.
  void crossWindowMessenger.sendMessageToVirtual({ tag: VirtualConsoleTag.pcVeskoReload });

  return () => {
    stopListening();
    stopLoading?.();
    stopFeeding?.();
  };
}

function readMidiInfo(config: CustomConfig): ActiveConfigMidiInfo {
  const { isDefault, customBinds } = config.isDefault ? loadDefaultBindEvents(config) : config;
  return { isDefault, customBinds };
}

export const forgetDesk = () => windowStorage.removeItem(DESK_KNOWN_KEY);

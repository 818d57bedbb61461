import { keepLoaded } from '../device/project/projectLoads';
import { ConfigManage, cfg } from '../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../foundation/config/runtimeGroups';
import { ConsoleStatusTag, DataChangeCommandTag } from '../foundation/enums/messages';
import { windowStorage } from '../foundation/storage/pageStorage';
import type { CustomConfig } from '../foundation/types/deskConfig';
import { loadDefaultBindEvents } from '../sync/knobs/chooseControls';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type { ActiveConfigMidiInfo } from '../worker/modelTypes';
import { WorkerMessageType } from '../worker/protocol';
import { feedPanel } from './feeders/feedPanel';
import { type DeskSetup, loadDeskSetup } from './loadDeskSetup';
import { getConsoleType } from './resolveConsoleType';
import { useBizModelStore } from './stores/bizModelStore';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

/** A desk says only once that it is there. After a reload of the page its lights must not stand still. */
const DESK_KNOWN_KEY = 'vesko:desk-known';

/**
 * Sends the desk everything when it says that it is ready, and again for another project and after a lost connection.
 * Until there is a desk, nothing is prepared for it. Gives the function that ends it.
 */
export function lightDesk(bridge: ConsoleWorkerBridge): () => void {
  let stopLoading: (() => void) | undefined;
  let stopFeeding: (() => void) | undefined;

  function sendAll({ config, funcList, habit }: DeskSetup): void {
    // Whether there are knobs has to be known first, so that a panel that is open already is bound to them.
    useConsoleConfigStore.setState({
      consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }),
      activeConfigMidiInfo: readMidiInfo(config),
    });
    useBizModelStore.getState().setIsVirtualConsoleReady(true);
    bridge.sendBizData(ConsoleStatusTag.isVirtualConsoleReady, true);
    bridge.sendDataChangeCommand(DataChangeCommandTag.funcListTag, funcList);
    useConsoleConfigStore.setState({ activeConfig: config, activeHabitConfig: habit });
    stopFeeding?.();
    stopFeeding = feedPanel(bridge);
    bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
  }

  function syncAllData(): void {
    windowStorage.setItem(DESK_KNOWN_KEY, 'true');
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

  const isBuiltIn = isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime);
  if (isBuiltIn || windowStorage.getItem(DESK_KNOWN_KEY)) syncAllData();
  const stopListening = bridge.listen(({ type }) => type === WorkerMessageType.SyncAllDataToConsole && syncAllData());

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

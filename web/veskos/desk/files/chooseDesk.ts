// The choice of the desk that is laid out. On a computer that can be any model. The main page follows, so that its keys
// are the same.
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { getConfiguredType, getConsoleType, rememberConsoleType } from '../resolveConsoleType';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { crossWindowMessenger } from '../windows/windowMessengers';

export const CONFIGURED_TYPES = [
  ...[ConsoleType.orlan, ConsoleType.orlanpro, ConsoleType.orlanmini],
  ...[ConsoleType.skelda, ConsoleType.skeldapro],
] as const;

const getConfig = () => ({ ...cfg, ...ConfigManage.getCfg() });

/** Forgets what is known of the desk before, so that none of it is taken for that of the new one. */
function forgetDesk(): void {
  CustomConfigStore.setState({
    customConfigList: [],
    selectedConfigId: undefined,
    isConfiguring: true,
    config: undefined,
    draftConfig: undefined,
    defaultConfig: undefined,
    keyBoardData: [],
    activeKey: undefined,
    activeKeyType: undefined,
    attrSetVisiable: false,
  });
  useConsoleConfigStore.setState({
    activeConfig: undefined,
    activeHabitConfig: undefined,
    usedConfigList: [],
    selectedHabitConfig: undefined,
    selectUsedConfigId: undefined,
  });
}

/**
 * Shows the desk of another model. The keys on the screen are then those of this model too. A small console has none
 * there.
 */
export function chooseConsoleType(consoleType: ConsoleType): void {
  rememberConsoleType(consoleType, getConfig());
  showConsoleType(consoleType);
  if (consoleType === ConsoleType.orlanmini) return;
  void crossWindowMessenger.sendMessageToVesko({ tag: VirtualConsoleTag.virtualConsoleReady });
}

function showConsoleType(consoleType: ConsoleType): void {
  if (useConsoleConfigStore.getState().consoleType === consoleType) return;
  forgetDesk();
  useConsoleConfigStore.setState({ consoleType });
}

/** Opens the page with the model that was chosen last. Gives the function that goes back to the desk of the show. */
export function openChosenDesk(): () => void {
  showConsoleType(getConfiguredType(getConfig()));
  return () => {
    // The service has lit the keys of the small console in place of those of the desk, so they are told anew.
    if (useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini) {
      void crossWindowMessenger.sendMessageToVesko({ tag: VirtualConsoleTag.resetKeysStateTag });
    }
    showConsoleType(getConsoleType(getConfig()));
  };
}

/** Chooses the small console that is laid out, and with it the switcher that it works. */
export function switchOrlanMiniDevice(sn: string): void {
  if (sn === useConsoleConfigStore.getState().orlanminiSelectedSn) return;
  forgetDesk();
  const switcherSn = OrlanMiniControlModel.getState().miniBindingConfigMap[sn]?.switcherBinding?.deviceSn;
  useConsoleConfigStore.setState({
    orlanminiSelectedSn: sn,
    ...(switcherSn && { selectDeviceSn: switcherSn, selectPanelDeviceSn: switcherSn }),
  });
}

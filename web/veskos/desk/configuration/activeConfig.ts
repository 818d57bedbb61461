// The configuration in use: what the keys, knobs and faders of the desk do.

import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { repeatChange } from '../../api/changes/repeatChange';
import { type Failure, failedReply, isSuccess } from '../../api/client/serviceReply';
import {
  fetchCustomKeyConfig,
  getVideoStationKeyActiveCustom,
  setActiveCustomKeyConfig,
} from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../../foundation/config/runtimeGroups';
import { ConfigUseState, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { PageReport } from '../../foundation/types/pageReport';
import { loadDefaultBindEvents } from '../../sync/knobs/chooseControls';
import { listControlBinds } from '../areas/configQueries';
import { noteStored } from '../editor/storedConfiguration';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { loadActiveHabitConfig } from './activeHabit';
import { getDeskAddressee, rememberDesk } from './deskAddressee';
import { isAboutOwnDesk } from './isAboutOwnDesk';

export const getDeskModel = (): ConsoleDeviceModel => {
  const { consoleType } = useConsoleConfigStore.getState();
  return ConsoleDeviceModel[consoleType as ConsoleType] ?? ConsoleDeviceModel.pc;
};

/** Whether a configuration can be drawn. One that cannot would leave the desk without keys. */
const isWhole = (config: CustomConfig | undefined): config is CustomConfig => Array.isArray(config?.areaList);

/** The configuration that was last reported to be in use, unless what is in use has been read since. @owner page */
let reportedID: number | undefined;

/**
 * Whether something may have changed since `fetchActiveConfig` was called: another configuration may be in use, or the
 * same one with other keys.
 */
export const hasActiveConfigChanged = () => reportedID !== undefined;

/** Loads the configuration in use on the desk of the chosen model. */
export async function fetchActiveConfig(): Promise<CustomConfig | Failure> {
  reportedID = undefined;
  const reply = await getVideoStationKeyActiveCustom({ deviceModel: getDeskModel() }, getDeskAddressee());
  if (!isSuccess(reply)) return reply;
  return isWhole(reply.data) ? reply.data : failedReply('the configuration of the desk cannot be read');
}

/**
 * Tells the service which model the page's keys are numbered by, since a computer can show each. The service then tells
 * what all of these keys show. Gives the failure, if there is one.
 */
export async function nameDeskModel({ configID }: Pick<CustomConfig, 'configID'>): Promise<Failure | undefined> {
  if (isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime)) return undefined;
  // The request also puts a configuration in use, so each try has to name the one that may have been chosen since.
  const send = () => {
    const names = { configID: reportedID ?? configID, deviceModel: getDeskModel() };
    return setActiveCustomKeyConfig(names, getDeskAddressee());
  };
  return repeatChange(send, { isStillMeant: rememberDesk() });
}

/** Stores the configuration in use. From here the worker learns what the knobs and faders drive. */
export function storeActiveConfig(config: CustomConfig): void {
  const old = useConsoleConfigStore.getState();
  const { isDefault, customBinds = [] } = config;
  // The default configuration uses all controls, also where it names none.
  const standardBinds = customBinds.length > 0 ? customBinds : listControlBinds(config);
  const midiInfo = isDefault
    ? loadDefaultBindEvents({ isDefault, customBinds: standardBinds })
    : { isDefault, customBinds };
  writeChangedFields(useConsoleConfigStore, {
    activeConfig: keepIfEqual(old.activeConfig, config),
    activeConfigMidiInfo: keepIfEqual(old.activeConfigMidiInfo, midiInfo),
  });
}

const changes = newestOnly(rememberDesk);
const retry = new Retry();

/** Takes in that a configuration has been saved or put in use. */
export async function handleConfigFileChangeReport(
  configID: number,
  header: PageReport['protocolHeader'],
): Promise<void> {
  const { consoleType, activeConfig, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  if (!consoleType || !isAboutOwnDesk(header)) return;
  logger.info('配置文件更改上报');
  reportedID = configID;
  const hasChanged =
    activeConfig?.configID !== configID ||
    activeConfig.deviceModel !== getDeskModel() ||
    (Boolean(header?.sn) && activeConfig.miniSn !== header?.sn);

  const isNewest = changes.begin();
  const headers = getDeskAddressee();
  const reply = await fetchCustomKeyConfig({ configID }, headers);
  if (!isNewest()) return;
  if (!isSuccess(reply)) {
    retry.later(() => isNewest() && handleConfigFileChangeReport(configID, header));
    return;
  }
  retry.succeed();
  if (!isWhole(reply.data)) return logger.error('[desk] the configuration cannot be read', reply.data);
  const config = { ...reply.data };
  if (consoleType === ConsoleType.orlanmini) {
    config.miniSn = orlanminiSelectedSn || header?.sn;
    const { config: saved, draftConfig } = CustomConfigStore.getState();
    // Changes that have not been saved stay, whoever has put the configuration in use.
    const isEdited = !isEqual(saved, draftConfig);
    if (draftConfig?.configID === config.configID) {
      if (!isEdited) noteStored(reply.data);
      CustomConfigStore.setState({ config, draftConfig: isEdited ? draftConfig : config });
    }
  }
  storeActiveConfig(config);
  markInList(configID);
  // Another project may have been opened since the report, and the habit is read with the keys of the open one.
  if (config.configID && hasChanged && useBizModelStore.getState().engineData?.identify) {
    await loadActiveHabitConfig({ configID: config.configID, headers });
  }
}

/** Marks the configuration in use in the list. A list that was made without states marks none. */
function markInList(usedID: number): void {
  const { customConfigList } = CustomConfigStore.getState();
  if (customConfigList.length === 0 || customConfigList.some(({ state }) => state)) return;
  CustomConfigStore.setState({
    customConfigList: customConfigList.map((entry) => ({
      ...entry,
      state: entry.configID === usedID ? ConfigUseState.used : ConfigUseState.unuse,
    })),
  });
}

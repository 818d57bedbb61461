// The list of the configurations of a model.
import { newestOnly } from '../../../common/newestOnly';
import { changeAndRead } from '../../api/changes/confirmChange';
import { type ChangeReply, cancelledReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig, fetchCustomKeyConfigList } from '../../api/endpoints/stationRequests';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConfigType, ConfigUseState, ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfigEntry } from '../../foundation/types/deskConfig';
import { withAllControls } from '../areas/configQueries';
import {
  fetchActiveConfig,
  getDeskModel,
  handleConfigFileChangeReport,
  nameDeskModel,
} from '../configuration/activeConfig';
import { getDeskAddressee, rememberDesk } from '../configuration/deskAddressee';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { openConfiguration, rememberOpening } from './openConfiguration';

/** Gives the default configuration the same name on every page, whatever is stored. */
export const nameDefaultConfig = <Entry extends Pick<CustomConfigEntry, 'isDefault' | 'configName'>>(
  entry: Entry,
): Entry => (entry.isDefault ? { ...entry, configName: formatMessage({ id: 'default-config' }) } : entry);

const isUsed = ({ state }: CustomConfigEntry) => state === ConfigUseState.used;

export async function fetchConfigEntries(deviceModel = getDeskModel()): Promise<CustomConfigEntry[] | Failure> {
  const reply = await fetchCustomKeyConfigList({ deviceModel }, getDeskAddressee());
  return isSuccess(reply) ? (reply.data ?? []).map(nameDefaultConfig) : reply;
}

const readings = newestOnly();

/**
 * Reads the list again. One that cannot be read stays as it is, and so does that of another desk by now, for which
 * there is no result. Of two lists that are read at the same time, only the later one is kept.
 */
export async function refreshConfigList(): Promise<CustomConfigEntry[] | Failure | undefined> {
  const isNewest = readings.begin();
  const isSameDesk = rememberDesk();
  const entries = await fetchConfigEntries();
  if (!isSameDesk()) return undefined;
  if (isNewest() && !('code' in entries)) CustomConfigStore.setState({ customConfigList: entries });
  return entries;
}

/** Reads the list of the chosen desk for a change. Once another desk is chosen, what was read stays, and no more comes. */
export function readForChange() {
  const isSameDesk = rememberDesk();
  let entries: readonly CustomConfigEntry[] = [];
  async function read(): Promise<Failure | undefined> {
    const found = (isSameDesk() && (await refreshConfigList())) || cancelledReply();
    if ('code' in found) return found;
    entries = found;
    return undefined;
  }
  return { read, list: () => entries };
}

/**
 * Sends a change of configurations, and gives nothing once the list shows it. The list is read again after every
 * answer.
 */
export function confirmInList(
  request: Promise<ChangeReply>,
  isDone: (entries: readonly CustomConfigEntry[]) => boolean,
  { read, list } = readForChange(),
): Promise<Failure | undefined> {
  return changeAndRead(request, read, () => isDone(list()));
}

/**
 * Loads the list with the model's default configuration, and opens the one in use. At the `isStart` of a page on a
 * computer that one is also put in use, since a computer can stand in for every model. Gives the failure, if there is
 * one.
 */
export async function loadConfigList({ isStart = false } = {}): Promise<Failure | undefined> {
  const isSameDesk = rememberDesk();
  const isUntouched = rememberOpening();
  const entries = await refreshConfigList();
  if (!entries || 'code' in entries) return entries;

  const standard = entries.find(({ isDefault }) => isDefault);
  const active = entries.find(isUsed) ?? standard;
  // What the operator has opened meanwhile stays open. The list of the last visit is shown until the new one comes.
  const { isConfiguring, configType } = CustomConfigStore.getState();
  if (active && isUntouched() && isConfiguring && configType === ConfigType.defalut) {
    void openConfiguration(active.configID, { keepsEdits: true });
  }
  if (standard) {
    logger.info('初始化默认默认配置 defaultConfigId--: ', standard.configID);
    const reply = await fetchCustomKeyConfig({ configID: standard.configID }, getDeskAddressee());
    if (!isSameDesk()) return undefined;
    if (!isSuccess(reply)) return reply;
    CustomConfigStore.setState({ defaultConfig: nameDefaultConfig(withAllControls(reply.data)) });
  }
  return active && isStart ? applyActiveConfigOnStart(active.configID) : undefined;
}

async function applyActiveConfigOnStart(listedID: number): Promise<Failure | undefined> {
  if (!ConfigManage.getExpandCfg()?.IsNormalScreen) return undefined;
  const deviceModel = getDeskModel();
  const isMini = deviceModel === ConsoleDeviceModel.orlanmini;
  const sn = isMini ? useConsoleConfigStore.getState().orlanminiSelectedSn : undefined;
  if (isMini && !sn) return undefined;
  let configID = listedID;
  // A small console has its own configuration in use, and only its page has to follow.
  if (!isMini || sn === VIRTUAL_ORLANMINI_DEVICE.sn) {
    // Another page may have put another configuration in use since the list was read.
    const inUse = await fetchActiveConfig();
    if ('code' in inUse) return inUse;
    const failure = await nameDeskModel(inUse);
    if (failure) return failure;
    configID = inUse.configID;
  }
  await handleConfigFileChangeReport(configID, { sn });
  return undefined;
}

// The operator's actions on whole configurations. Each tells how it has ended.
import { createQueue } from '../../../common/createQueue';
import { toast } from '../../../kit/toast/toast';
import { confirmChange, readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { createOnce } from '../../api/changes/createOnce';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { MAX_CUSTOM_CONFIG_COUNT } from '../../api/contract/desk/keyConfigs';
import type { Body } from '../../api/contract/index';
import {
  createCustomKeyConfig,
  deleteCustomKeyConfig,
  fetchHabitList,
  setActiveCustomKeyConfig,
  setActiveHabit,
  setCustomKeyConfigAttr,
  shareCustomKeyConfig,
} from '../../api/endpoints/stationRequests';
import { ConfigUseState } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, CustomConfigEntry, DiscoveredConsole } from '../../foundation/types/deskConfig';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee, rememberDesk } from '../configuration/deskAddressee';
import { CONFIG_SHARE_ERROR_MESSAGES } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { confirmInList, readForChange } from './configList';
import { buildNewConfig } from './createConfig';
import { openConfiguration } from './openConfiguration';

const UPLOAD_PORT = 19998;
const UPLOAD_PATH = '/vesko/v1/vexhub/video-station/key/custom/configUpload';

export const isListFull = (list: readonly CustomConfigEntry[]) => list.length >= MAX_CUSTOM_CONFIG_COUNT;

/** Gives the reason why a configuration cannot have this name. */
function findNameFlaw(configID: number, name: string): string | undefined {
  if (!name) return formatMessage({ id: 'confit-name-empty-error' });
  const { customConfigList } = CustomConfigStore.getState();
  const isTaken = customConfigList.some((other) => other.configID !== configID && other.configName === name);
  return isTaken ? formatMessage({ id: 'confit-name-duplicate-error' }) : undefined;
}

/** Renames a configuration. True when it has the new name. */
export async function renameConfig(configID: number, configName: string): Promise<boolean> {
  const flaw = findNameFlaw(configID, configName);
  if (flaw) {
    toast.error(flaw);
    return false;
  }
  const isSameDesk = rememberDesk();
  const failure = await confirmInList(setCustomKeyConfigAttr({ configID, configName }, getDeskAddressee()), (entries) =>
    entries.some((entry) => entry.configID === configID && entry.configName === configName),
  );
  if (failure) {
    toast.error(describeRefusal(failure));
    return false;
  }
  // The desk that was chosen since may have another configuration with this id.
  if (!isSameDesk()) return true;
  const rename = <Entry extends Pick<CustomConfig, 'configID'> | undefined>(entry: Entry): Entry =>
    entry?.configID === configID ? { ...entry, configName } : entry;
  // The open configuration gets the name too: it is saved as a whole, which would bring the old one back.
  const { customConfigList, config, draftConfig } = CustomConfigStore.getState();
  CustomConfigStore.setState({
    customConfigList: customConfigList.map(rename),
    config: rename(config),
    draftConfig: rename(draftConfig),
  });
  return true;
}

/** Creates a configuration. Gives its id, if anybody knows it, or the failure. */
export async function confirmCreation(
  body: Body<'POST vexhub/video-station/key/custom'>,
  desk = getDeskAddressee(),
): Promise<number | Failure | undefined> {
  const known = CustomConfigStore.getState().customConfigList.map(({ configID }) => configID);
  const { read, list } = readForChange();
  // The service may put a number behind the name.
  const findNewest = () =>
    list().findLast(({ configID, configName }) => !known.includes(configID) && configName.startsWith(body.configName))
      ?.configID;
  const send = () => createCustomKeyConfig(body, desk);
  const isMade = () => findNewest() !== undefined;
  const { failure, answer } = await createOnce(`${desk?.sn ?? ''} ${JSON.stringify(body)}`, send, read, isMade);
  return failure ?? answer?.configID ?? findNewest();
}

/** Creates a configuration, and gives its id unless another desk has been chosen since. */
export async function createConfig(): Promise<number | undefined> {
  const { consoleType } = useConsoleConfigStore.getState();
  const { customConfigList, defaultConfig } = CustomConfigStore.getState();
  if (!consoleType || !defaultConfig || isListFull(customConfigList)) return undefined;
  const isSameDesk = rememberDesk();
  const made = await confirmCreation(buildNewConfig(defaultConfig, consoleType));
  if (typeof made === 'object') {
    toast.error(describeRefusal(made));
    return undefined;
  }
  return isSameDesk() ? made : undefined;
}

/**
 * Deletes configurations. If the one that is shown is gone, the one in use is shown. Gives the failure, if there is
 * one.
 */
export async function deleteConfigs(configIDs: readonly number[]): Promise<Failure | undefined> {
  const isDeleted = ({ configID }: Pick<CustomConfig, 'configID'>) => configIDs.includes(Number(configID));
  const isSameDesk = rememberDesk();
  const request = deleteCustomKeyConfig({ configIDs: [...configIDs] }, getDeskAddressee());
  const failure = await confirmInList(request, (entries) => !entries.some(isDeleted));
  // The desk that was chosen since may have another configuration with this id.
  if (failure || !isSameDesk()) return failure;
  CustomConfigStore.setState(({ customConfigList: list }) => ({
    customConfigList: list.filter((entry) => !isDeleted(entry)),
  }));
  const { config, customConfigList } = CustomConfigStore.getState();
  const isGone = config && !customConfigList.some(({ configID }) => configID === config.configID);
  // A desk on which none was ever put in use has the default one.
  const next =
    customConfigList.find(({ state }) => state === ConfigUseState.used) ??
    customConfigList.find(({ isDefault }) => isDefault);
  if (isGone && next) await openConfiguration(next.configID);
  return undefined;
}

/** Puts one configuration or habit in use at a time, so that the desk keeps the one that was chosen last. */
const inTurn = createQueue();

/** Puts a configuration in use on the desk. */
export async function applyConfig(configID: number): Promise<void> {
  // Another desk may be chosen while this waits for its turn.
  const [deviceModel, desk, reading] = [getDeskModel(), getDeskAddressee(), readForChange()];
  const isInUse = (entries: readonly CustomConfigEntry[]) =>
    entries.some((entry) => entry.configID === configID && entry.state === ConfigUseState.used);
  const failure = await inTurn(() =>
    confirmInList(setActiveCustomKeyConfig({ configID, deviceModel }, desk), isInUse, reading),
  );
  if (failure) toast.error(describeRefusal(failure));
}

/** Puts a habit of the configuration in use. */
export async function applyHabit(habitId: number): Promise<void> {
  const { activeConfig } = useConsoleConfigStore.getState();
  if (!activeConfig) return;
  const desk = getDeskAddressee();
  const configId = activeConfig.configID;
  const failure = await inTurn(() =>
    confirmChange(
      setActiveHabit({ configId, habitId }, desk),
      () => fetchHabitList({ configId }, desk),
      (list) => Boolean(list?.usingHabits.some(({ id, state }) => id === habitId && state === ConfigUseState.used)),
    ),
  );
  if (failure) toast.error(describeRefusal(failure));
}

/** Copies configurations to other consoles, and names those that did not take them. */
export async function shareConfigs(
  configIDs: readonly number[],
  consoles: readonly DiscoveredConsole[],
): Promise<void> {
  if (consoles.length === 0) return;
  const body = {
    configIDs: [...configIDs],
    shareTarget: consoles.map(({ deviceIp }) => ({
      deviceMode: getDeskModel(),
      uploadURL: `https://${deviceIp}:${UPLOAD_PORT}${UPLOAD_PATH}`,
      targetIP: deviceIp,
    })),
  };
  logger.info('config share param', body);
  toast.info(formatMessage({ id: 'config-share-tip' }));
  const request = shareCustomKeyConfig(body, getDeskAddressee());
  const failure = await sendOnce(request);
  if (failure) {
    toast.error(failure.isInDoubt ? describeRefusal(failure) : formatMessage({ id: 'share-config-fail' }));
    return;
  }
  const failures = ((await readAnswer(request)) ?? []).map(({ targetIP, message }) =>
    formatMessage({ id: CONFIG_SHARE_ERROR_MESSAGES[message] ?? 'share-config-fail' }, { deiveName: targetIP }),
  );
  if (failures.length > 0) toast.error([...new Set(failures)].join(' '));
  else toast.success(formatMessage({ id: 'share-config-success' }));
}

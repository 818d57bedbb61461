// The actions Save and Save as, for the configuration that is being edited.
import { produce } from 'immer';
import { hasPart, isEqual } from '../../../common/isEqual';
import { flushTrailingCalls } from '../../../kit/controls/useTrailingCall';
import { toast } from '../../../kit/toast/toast';
import { askOperator } from '../../api/changes/askOperator';
import { confirmChange } from '../../api/changes/confirmChange';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { MAX_CUSTOM_CONFIG_COUNT } from '../../api/contract/desk/keyConfigs';
import { fetchCustomKeyConfig, putVideoStationKeyCustom } from '../../api/endpoints/stationRequests';
import { ConfigAddType } from '../../foundation/enums/deskConfig';
import { formatMessage } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { confirmCreation } from '../files/configActions';
import { openConfiguration } from '../files/openConfiguration';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { listConflicts, stripConflictIds } from './controlConflicts';
import { clearDraftConfig } from './draftStorage';
import { rememberConfiguration } from './rememberConfiguration';
import { isSavedElsewhere, isStoredKnown, noteDoubted, noteStored } from './storedConfiguration';

/**
 * Whether the configuration is on its way to the service. Until the answer comes, another save would only get in its
 * way.
 */
export const isSavingAtom = createAtom('desk-config-is-saving', false);

/** Says which knobs and faders have functions that conflict, if any do. */
export function tellConflicts(config: CustomConfig | undefined): boolean {
  const { knokMidiList, pushMidiList } = listConflicts(config?.customBinds);
  if (!knokMidiList && !pushMidiList) return false;
  const onlyId = knokMidiList ? 'knokMidi-bind-conflict' : 'pushMidi-bind-conflict';
  const id = knokMidiList && pushMidiList ? 'pushMidi-knokMidi-bind-conflict' : onlyId;
  toast.error(formatMessage({ id }, { knokMidiList, pushMidiList }));
  return true;
}

/** Saves the open configuration. False when the service has not taken it, and the operator has been told why. */
export const saveConfig = (): Promise<boolean> =>
  saveOnce(async (sent) => {
    const isStillOpen = rememberConfiguration();
    const desk = getDeskAddressee();
    const { configID } = sent;
    const stored = await fetchCustomKeyConfig({ configID }, desk);
    // The answer with the ids from the last save was lost. Without them this save would make the new areas anew.
    const lacksIds = !isStoredKnown(configID);
    if (lacksIds && !isSuccess(stored)) {
      toast.error(describeRefusal(stored));
      return false;
    }
    const present = isSuccess(stored) ? stored.data : undefined;
    if (present && !(await mayReplaceStored(sent, present))) return false;
    const { customBinds, ...others } = lacksIds && present ? takeIds(sent, present) : sent;
    const body = { ...others, customBinds: stripConflictIds(customBinds) };
    const failure = await confirmChange(
      putVideoStationKeyCustom(body, desk),
      () => fetchCustomKeyConfig({ configID }, desk),
      // Something else than before this save may also come from another console.
      (kept) => hasPart(kept, body) || (present && isEqual(kept, present) ? false : undefined),
    );
    if (failure) {
      if (failure.isInDoubt) noteDoubted(body);
      toast.error(describeRefusal(failure));
      return false;
    }
    toast.success(formatMessage({ id: 'save-config-success' }));
    noteStored(undefined);
    clearDraftConfig();
    if (isStillOpen()) {
      CustomConfigStore.setState({ config: sent });
      await adoptIds(configID, isStillOpen);
    }
    return true;
  });

/** Asks before a save would undo what another console has saved in the meantime. */
async function mayReplaceStored({ configName }: CustomConfig, stored: CustomConfig): Promise<boolean> {
  if (!isSavedElsewhere(stored)) return true;
  const question = formatMessage({ id: 'desk-config-saved-elsewhere' });
  const title = formatMessage({ id: 'common-action-save' });
  // A configuration of the desk outlives projects and devices.
  return askOperator({ title, question, names: [configName], isAboutShow: false });
}

/**
 * Saves the open configuration as a new one, which is then the open one, unless the operator has opened another in the
 * meantime.
 */
export const saveAsAnotherConfig = (): Promise<boolean> =>
  saveOnce(async (sent) => {
    const { consoleType } = useConsoleConfigStore.getState();
    if (!consoleType) return false;
    if (CustomConfigStore.getState().customConfigList.length >= MAX_CUSTOM_CONFIG_COUNT) {
      toast.error(formatMessage({ id: 'desk-config-list-full' }, { count: MAX_CUSTOM_CONFIG_COUNT }));
      return false;
    }
    const isStillOpen = rememberConfiguration();
    // The desk is noted now, as another one may be chosen while the folder is looked up.
    const desk = getDeskAddressee();
    const { isDefault, configName, areaList, keyFuncList, customFuncs, customBinds, musicMIDIInfos = [] } = sent;
    const made = await confirmCreation(
      {
        addType: ConfigAddType.saveAs,
        deviceModel: getDeskModel(),
        configName: isDefault ? formatMessage({ id: 'default-config' }) : configName,
        areaList,
        keyFuncList,
        customFuncs,
        customBinds: stripConflictIds(customBinds),
        resourceDir: await resolveConfigResourceDir(sent),
        musicMIDIInfos: musicMIDIInfos.map(({ id: _ofOriginal, ...info }) => info),
      },
      desk,
    );
    if (typeof made === 'object') {
      toast.error(describeRefusal(made));
      return false;
    }
    // This comes first, or it would cover the notice that the new configuration cannot be opened.
    toast.success(formatMessage({ id: 'save-as-config-success' }));
    if (made && isStillOpen()) await openConfiguration(made, { fillsDefaultEvents: true });
    clearDraftConfig();
    return true;
  });

async function saveOnce(save: (draftConfig: CustomConfig) => Promise<boolean>): Promise<boolean> {
  flushTrailingCalls();
  const { draftConfig, setShowUnsaveWarningModal } = CustomConfigStore.getState();
  if (tellConflicts(draftConfig)) {
    setShowUnsaveWarningModal(false);
    return false;
  }
  if (!draftConfig || isSavingAtom.get()) return false;
  isSavingAtom.set(true);
  try {
    return await save(draftConfig);
  } finally {
    isSavingAtom.set(false);
  }
}

/** Finds the folder of the key pictures, which are copied there for the new configuration too. */
async function resolveConfigResourceDir({ resourceDir, configID }: CustomConfig): Promise<string | undefined> {
  if (resourceDir || typeof configID !== 'number') return resourceDir;
  const listed = CustomConfigStore.getState().customConfigList.find((entry) => entry.configID === configID);
  if (listed?.resourceDir) return listed.resourceDir;
  const reply = await fetchCustomKeyConfig({ configID }, getDeskAddressee());
  return isSuccess(reply) ? reply.data?.resourceDir : undefined;
}

/**
 * Takes over the ids that the service has given to new areas and MIDI entries. Without them the next save would make
 * these anew, and the objects that a habit has laid on such an area would lose their keys.
 */
async function adoptIds(configID: number, isStillOpen: () => boolean): Promise<void> {
  const reply = await fetchCustomKeyConfig({ configID }, getDeskAddressee());
  if (!isSuccess(reply) || !reply.data) return;
  if (isStillOpen()) noteStored(reply.data);
  const { config, draftConfig } = CustomConfigStore.getState();
  if (!config || !draftConfig || !isStillOpen()) return;
  const isSaved = config === draftConfig;
  const identified = takeIds(config, reply.data);
  CustomConfigStore.setState({
    config: identified,
    draftConfig: isSaved ? identified : takeIds(draftConfig, reply.data),
  });
}

/** Gives the areas and MIDI entries that have no id yet the one that the service has given them. */
const takeIds = (config: CustomConfig, { areaList = [], musicMIDIInfos = [] }: CustomConfig): CustomConfig =>
  produce(config, (draft) => {
    for (const area of draft.areaList) {
      area.id ??= areaList.find(({ areaFixId }) => areaFixId === area.areaFixId)?.id;
    }
    for (const info of draft.musicMIDIInfos ?? []) {
      const { deviceType, deviceIndex, page } = info;
      const isSame = (one: typeof info) =>
        one.deviceType === deviceType && one.deviceIndex === deviceIndex && one.page === page;
      info.id ??= musicMIDIInfos.find(isSame)?.id;
    }
  });

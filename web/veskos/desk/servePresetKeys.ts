import { toast } from '../../kit/toast/toast';
import { describeRefusal, tellRefusal } from '../api/changes/tellRefusal';
import { ownedBy } from '../api/stores/owners';
import { listPresetScreenGuids } from '../device/presets/presetList';
import { findDeviceObstacle } from '../device/settings/deviceRules';
import { ROUTES } from '../foundation/config/routes';
import { FuncCommandCode, PresetCommandCode } from '../foundation/enums/commands';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { ReplyCode } from '../foundation/enums/replyCodes';
import { ScreenLoadingType } from '../foundation/enums/screen';
import { logger } from '../foundation/logging/logger';
import { formatMessage } from '../foundation/messages/lookup';
import { changeInBatch } from '../foundation/stores/changeBatch';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { getCurrentProjectId } from '../foundation/stores/readDeviceSections';
import { isOfEndedProject, readPressTime } from '../foundation/utils/readInputTime';
import { stopAll } from '../foundation/utils/stopAll';
import { toOnOff } from '../foundation/utils/toOnOff';
import { useEditorStore } from '../layers/layerEditorStore';
import { deleteScenes } from '../scenes/list/changePresets';
import { notePreset } from '../scenes/list/notePreset';
import { findPreset } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { viewLoadedScreens } from '../scenes/load/viewLoadedScreens';
import { closePresetDialog, isSavingPreset, presetDialogAtom } from '../scenes/panel/presetDialog';
import type { SaveTarget } from '../scenes/save/savePreset';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type {
  PresetDeletion,
  PresetKeyPress,
  PresetPlayedElsewhere,
  SaveKeyPress,
} from '../worker/commands/PresetCommand';
import type { SavePress } from '../worker/commands/panelKeys';
import { type KeyNotice, PageMessageKind, ResultAction } from '../worker/protocol';
import { askToDelete, withdrawDeleteQuestion } from '../workspace/switching/askToDelete';
import { describeKeyFailure } from './handleWorkerMessages';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

/** For how long after a SAVE that could not begin a preset key is meant as its target, and must not load. */
const SAVE_MEANT_MS = 5000;

/**
 * Serves the keys that save, load and delete presets, on the page's side. SAVE is lit for as long as the page's save
 * dialog is open, whoever opened it. Gives the function that ends it.
 */
export function servePresetKeys(bridge: ConsoleWorkerBridge): () => void {
  let isMeantToSaveUntilMs = 0;
  /** When the save dialog was last opened and closed. A key that was pressed between the two was to name its target. */
  const dialog = { openedAtMs: Infinity, closedAtMs: -Infinity };

  /** Takes SAVE, which also ends the saving. The dialog is on one page alone. A small console loads presets by itself. */
  function serveSave(isMeantToBegin: boolean, isSmall = false): void {
    isMeantToSaveUntilMs = 0;
    if (isSavingPreset()) {
      if (!isMeantToBegin) closePresetDialog();
    } else if (currentRouteAtom.get() === ROUTES.editor) presetDialogAtom.set({ kind: 'save' });
    else {
      // A small console has only its lights to say that it does not save.
      if (isSmall) bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
      else isMeantToSaveUntilMs = performance.now() + SAVE_MEANT_MS;
      tellSavedElsewhere();
    }
  }

  /** Loads the preset of a key, or takes it for the target if the save dialog is open and the desk did not know of it. */
  function servePress({ serial, name, guids, isMeantToLoad }: PresetKeyPress): void {
    const explain = (reason: string) => {
      logBlocks(serial);
      return describeKeyFailure(reason, { actionId: 'command-preset-select', name });
    };
    const pressedAtMs = readPressTime() ?? Infinity;
    if (isSavingPreset() && !isMeantToLoad) aimSaveAt({ serial });
    else if (pressedAtMs < isMeantToSaveUntilMs) {
      isMeantToSaveUntilMs = 0;
      tellSavedElsewhere(name);
    } else if (!isMeantToLoad && pressedAtMs > dialog.openedAtMs && pressedAtMs < dialog.closedAtMs) tellDropped();
    else void changeInBatch(() => loadPresetFromList(serial, explain, guids));
  }

  const tellSaving = () =>
    bridge.sendDataChangeCommand(DataChangeCommandTag.saveTag, { enable: toOnOff(isSavingPreset()) });
  if (isSavingPreset()) tellSaving();

  return stopAll(
    presetDialogAtom.subscribe((_, before) => {
      if (isSavingPreset() === (before?.kind === 'save')) return;
      dialog[isSavingPreset() ? 'openedAtMs' : 'closedAtMs'] = performance.now();
      tellSaving();
    }),
    bridge.listen((message) => {
      if (message.type !== PageMessageKind.func && message.type !== PageMessageKind.preset) return;
      const { tag, data } = message.payload;
      if (tag === FuncCommandCode.presetSave) {
        serveSave((data.extra as SavePress).isMeantToBegin, data.isMiniAndInProject?.isOrlanMini);
      } else if (tag === FuncCommandCode.switchDel) {
        isMeantToSaveUntilMs = 0;
        withdrawDeleteQuestion();
        if (isSavingPreset()) closePresetDialog();
      } else if (message.type === PageMessageKind.func) return;
      else if (data.action === ResultAction.selectedScreenSync) {
        viewLoadedScreens((data.extra as PresetPlayedElsewhere).screenGuids);
      } else if (tag === PresetCommandCode.playPreset) {
        const press = data.extra as PresetKeyPress | KeyNotice | undefined;
        if (press && 'serial' in press) servePress(press);
      } else if (tag === PresetCommandCode.savePreset) {
        if (isSavingPreset()) aimAt(data.extra as SaveKeyPress);
        // The desk was still in save mode, so nobody knows whether the preset was to be saved over or loaded.
        else tellDropped();
      } else if (tag === PresetCommandCode.deleteAllPreset && !isOfEndedProject()) {
        const deletion = data.extra as PresetDeletion;
        askToDelete({ presets: deletion.deleted, remove: () => removeByKey(deletion, true) });
      } else void removeByKey(data.extra as PresetDeletion, false);
    }),
  );
}

/** Writes to the log what blocks the devices and screens of a preset that a key has not loaded. */
function logBlocks(serial: number): void {
  const shares = findPreset(serial)?.sceneInfoList ?? [];
  const guids = listPresetScreenGuids(shares);
  const blocked = shares.flatMap(({ sn }) => (findDeviceObstacle('switch', sn) ? sn : []));
  if (blocked.length > 0) logger.info(`加载场景时，设备列表: ${JSON.stringify(guids)}阻塞${JSON.stringify(blocked)}`);
  const { screenBlockList } = useEditorStore.getState();
  const holds = JSON.stringify(screenBlockList);
  logger.info(`加载场景时，是否Tbar状态::${holds}`);
  const kinds = screenBlockList.flatMap(({ guid, loadingType }) => (guids.includes(guid) ? loadingType : []));
  const isOnTBar = kinds.includes(ScreenLoadingType.tbar);
  const isHeld = kinds.length > 0;
  logger.info(
    `加载场景时，是否Tbar状态: screenBlockList-${holds},screenBlockList-${isOnTBar},screenBlockList-${isHeld}`,
  );
  if (isHeld) logger.info('加载场景时，被TBar状态阻塞');
}

const tellDropped = () => toast.warning(formatMessage({ id: 'desk-key-dropped' }));

function tellSavedElsewhere(name?: string): void {
  const reason = formatMessage({ id: 'preset-save-elsewhere' });
  toast.warning(describeKeyFailure(reason, { actionId: 'command-preset-save', name }));
}

/** Gives the save dialog another target. */
const aimSaveAt = (target: SaveTarget) => presetDialogAtom.set({ kind: 'save', ...target, namedAtMs: readPressTime() });

/** Takes the preset or the free key that was pressed for the target of the save dialog. */
function aimAt({ keyId: keyPosition, presetId: serial }: SaveKeyPress): void {
  const habitId = useConsoleConfigStore.getState().activeHabitConfig?.id;
  const projectId = getCurrentProjectId();
  if (serial) aimSaveAt({ serial });
  else if (keyPosition && habitId !== undefined && projectId) {
    aimSaveAt({ key: { keyPosition, habitId, projectId } });
  }
}

/** The shares that keys are deleting. A second press must not delete them again. */
const leaving = ownedBy('project', new Set<string>());

/** Deletes the presets that a key has shown, and tells the operator of those that stay. */
async function removeByKey({ deleted }: PresetDeletion, areAll: boolean): Promise<void> {
  if (isOfEndedProject()) return;
  const wanted = deleted.filter(({ guids }) => !guids.some((guid) => leaving.has(guid)));
  const guids = wanted.flatMap((one) => one.guids);
  for (const guid of guids) leaving.add(guid);
  const areOther = await Promise.all(wanted.map((one) => notePreset(one.serial, one.guids)()));
  const [meant, others] = [false, true].map((isOther) => wanted.filter((_, at) => areOther[at] === isOther));
  const presets = meant?.flatMap(({ serial }) => findPreset(serial) ?? []) ?? [];
  const failure = await deleteScenes(presets);
  const isAnswered = typeof failure !== 'string' && !failure?.isUnanswered;
  const title = areAll ? '删除全部场景响应结果：' : isAnswered ? '删除响应结果：' : '删除场景响应error：';
  if (presets.length > 0) logger.info(title + JSON.stringify(failure ?? { code: ReplyCode.success }));
  for (const guid of guids) leaving.delete(guid);
  const describe = (reason: string, presets: typeof deleted = []) => {
    const name = presets.map((one) => one.name).join(', ');
    return describeKeyFailure(reason, { actionId: 'command-preset-delete', name });
  };
  const left = meant?.filter(({ serial }) => findPreset(serial));
  if (typeof failure === 'object') tellRefusal('', failure, describe(describeRefusal(failure), left));
  else if (failure) toast.error(describe(failure, left));
  else if (others?.length) toast.error(describe(formatMessage({ id: 'preset-gone' }), others));
}

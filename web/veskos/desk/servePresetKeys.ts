import { toast } from '../../kit/toast/toast';
import { describeRefusal } from '../api/changes/tellRefusal';
import { ROUTES } from '../foundation/config/routes';
import { FuncCommandCode, PresetCommandCode } from '../foundation/enums/commands';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { formatMessage } from '../foundation/messages/lookup';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { getCurrentProjectId } from '../foundation/stores/readDeviceSections';
import { readPressTime } from '../foundation/utils/readInputTime';
import { stopAll } from '../foundation/utils/stopAll';
import { toOnOff } from '../foundation/utils/toOnOff';
import { confirmDeletion } from '../scenes/list/changePresets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { viewLoadedScreens } from '../scenes/load/viewLoadedScreens';
import { closePresetDialog, isSavingPreset, presetDialogAtom } from '../scenes/panel/presetDialog';
import { chooseUnseen } from '../screens/model/screenSelection';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type {
  PresetDeletion,
  PresetKeyPress,
  PresetPlayedElsewhere,
  SaveKeyPress,
} from '../worker/commands/PresetCommand';
import { type CommandResult, type KeyNotice, PageMessageKind, ResultAction } from '../worker/protocol';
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

  /** Takes SAVE, which also ends the saving. The dialog is on one page alone. A small console loads presets by itself. */
  function serveSave(isSmall = false): void {
    isMeantToSaveUntilMs = 0;
    if (isSavingPreset()) closePresetDialog();
    else if (currentRouteAtom.get() === ROUTES.editor) presetDialogAtom.set({ kind: 'save' });
    else {
      // A small console has only its lights to say that it does not save.
      if (isSmall) bridge.sendDataChangeCommand(DataChangeCommandTag.rePutDataChangeTag, undefined);
      else isMeantToSaveUntilMs = performance.now() + SAVE_MEANT_MS;
      tellSavedElsewhere();
    }
  }

  /** Loads the preset of a key, or takes it for the target if the save dialog is open and the desk did not know of it. */
  function servePress({ serial, name, guids, isMeantToLoad }: PresetKeyPress): void {
    const explain = (reason: string) => describeKeyFailure(reason, { actionId: 'command-preset-select', name });
    if (isSavingPreset() && !isMeantToLoad) presetDialogAtom.set({ kind: 'save', serial });
    else if ((readPressTime() ?? Infinity) < isMeantToSaveUntilMs) {
      isMeantToSaveUntilMs = 0;
      tellSavedElsewhere(name);
    } else void loadPresetFromList(serial, explain, guids);
  }

  return stopAll(
    presetDialogAtom.subscribe((_, before) => {
      if (isSavingPreset() === (before?.kind === 'save')) return;
      bridge.sendDataChangeCommand(DataChangeCommandTag.saveTag, { enable: toOnOff(isSavingPreset()) });
    }),
    bridge.listen((message) => {
      if (message.type !== PageMessageKind.func && message.type !== PageMessageKind.preset) return;
      const { tag, data } = message.payload;
      if (tag === FuncCommandCode.presetSave) serveSave(data.isMiniAndInProject?.isOrlanMini);
      else if (tag === FuncCommandCode.switchDel) {
        isMeantToSaveUntilMs = 0;
        if (isSavingPreset()) closePresetDialog();
      } else if (message.type === PageMessageKind.func) return;
      else if (data.action === ResultAction.selectedScreenSync) {
        chooseUnseen(() => viewLoadedScreens((data.extra as PresetPlayedElsewhere).screenGuids));
      } else if (tag === PresetCommandCode.playPreset) {
        const press = data.extra as PresetKeyPress | KeyNotice | undefined;
        if (press && 'serial' in press) servePress(press);
      } else if (tag === PresetCommandCode.savePreset) {
        if (isSavingPreset()) aimAt(data.extra as SaveKeyPress);
        // The desk was still in save mode, so nobody knows whether the preset was to be saved over or loaded.
        else toast.warning(formatMessage({ id: 'desk-key-dropped' }));
      } else if (data.resp) void settleDeletion(data as CommandResult<PresetDeletion>);
    }),
  );
}

function tellSavedElsewhere(name?: string): void {
  const reason = formatMessage({ id: 'preset-save-elsewhere' });
  toast.warning(describeKeyFailure(reason, { actionId: 'command-preset-save', name }));
}

/** Takes the preset or the free key that was pressed for the target of the save dialog. */
function aimAt({ keyId: keyPosition, presetId: serial }: SaveKeyPress): void {
  const habitId = useConsoleConfigStore.getState().activeHabitConfig?.id;
  const projectId = getCurrentProjectId();
  if (serial) presetDialogAtom.set({ kind: 'save', serial });
  else if (keyPosition && habitId !== undefined && projectId) {
    presetDialogAtom.set({ kind: 'save', key: { keyPosition, habitId, projectId }, pressedAtMs: readPressTime() });
  }
}

async function settleDeletion({ resp, extra }: CommandResult<PresetDeletion>): Promise<void> {
  if (!resp || !extra) return;
  const failure = await confirmDeletion(extra.body, Promise.resolve(resp));
  const subject = { actionId: 'command-preset-delete', name: extra.names.join(', ') } as const;
  if (failure) toast.error(describeKeyFailure(describeRefusal(failure), subject));
}

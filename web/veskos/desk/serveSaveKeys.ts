import { ROUTES } from '../foundation/config/routes';
import { FuncCommandCode, PresetCommandCode } from '../foundation/enums/commands';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { getCurrentProjectId } from '../foundation/stores/readDeviceSections';
import { stopAll } from '../foundation/utils/stopAll';
import { toOnOff } from '../foundation/utils/toOnOff';
import { closePresetDialog, isSavingPreset, presetDialogAtom } from '../scenes/panel/presetDialog';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type { SaveKeyPress } from '../worker/commands/PresetCommand';
import { PageMessageKind } from '../worker/protocol';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

/**
 * Keeps SAVE lit for as long as the page's save dialog is open, whoever opened it, and serves the keys that name the
 * target. Gives the function that ends it.
 */
export const serveSaveKeys = (bridge: ConsoleWorkerBridge) =>
  stopAll(
    presetDialogAtom.subscribe((_, before) => {
      if (isSavingPreset() === (before?.kind === 'save')) return;
      bridge.sendDataChangeCommand(DataChangeCommandTag.saveTag, { enable: toOnOff(isSavingPreset()) });
    }),
    bridge.listen((message) => {
      if (message.type !== PageMessageKind.func && message.type !== PageMessageKind.preset) return;
      const { tag, data } = message.payload;
      if (isSavingPreset()) {
        if (tag === FuncCommandCode.presetSave || tag === FuncCommandCode.switchDel) closePresetDialog();
        else if (tag === PresetCommandCode.savePreset) aimAt(data.extra as SaveKeyPress);
      } else if (tag === FuncCommandCode.presetSave && currentRouteAtom.get() === ROUTES.editor) {
        presetDialogAtom.set({ kind: 'save' });
      }
    }),
  );

function aimAt({ keyId: keyPosition, presetId: serial }: SaveKeyPress): void {
  const habitId = useConsoleConfigStore.getState().activeHabitConfig?.id;
  const projectId = getCurrentProjectId();
  if (serial) presetDialogAtom.set({ kind: 'save', serial });
  else if (keyPosition && habitId !== undefined && projectId) {
    presetDialogAtom.set({ kind: 'save', key: { keyPosition, habitId, projectId } });
  }
}

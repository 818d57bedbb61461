import { toast } from '../../kit/toast/toast';
import { describeRefusal } from '../api/changes/tellRefusal';
import { PresetCommandCode } from '../foundation/enums/commands';
import { stopAll } from '../foundation/utils/stopAll';
import { confirmDeletion } from '../scenes/list/changePresets';
import { findPreset } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { viewLoadedScreens } from '../scenes/load/viewLoadedScreens';
import { isSavingPreset, presetDialogAtom } from '../scenes/panel/presetDialog';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type { PresetDeletion, PresetPlayedElsewhere } from '../worker/commands/PresetCommand';
import { type CommandResult, PageMessageKind, ResultAction } from '../worker/protocol';
import { describeKeyFailure } from './handleWorkerMessages';

/**
 * For so long after the save dialog has opened, the desk may not know of it yet. Until then it sends each preset key as
 * one that loads, though the operator means the preset to save over.
 */
const DESK_LAG_MS = 1000;

/** Serves the keys that load and delete presets, on the page's side. Gives the function that ends it. */
export function servePresetKeys(bridge: ConsoleWorkerBridge): () => void {
  let saveOpenedAtMs = Number.NEGATIVE_INFINITY;
  const isMeantToSave = () => isSavingPreset() && performance.now() - saveOpenedAtMs < DESK_LAG_MS;

  return stopAll(
    presetDialogAtom.subscribe((_, before) => {
      if (isSavingPreset() && before?.kind !== 'save') saveOpenedAtMs = performance.now();
    }),
    bridge.listen((message) => {
      if (message.type !== PageMessageKind.preset) return;
      const { tag, data } = message.payload;
      if (data.action === ResultAction.selectedScreenSync) {
        viewLoadedScreens((data.extra as PresetPlayedElsewhere).screenGuids);
      } else if (tag === PresetCommandCode.playPreset) {
        const { serial } = data.extra as { serial?: number };
        if (serial && isMeantToSave()) presetDialogAtom.set({ kind: 'save', serial });
        else if (serial) playPreset(serial);
      } else if (data.resp) void settleDeletion(data as CommandResult<PresetDeletion>);
    }),
  );
}

function playPreset(serial: number): void {
  const subject = { actionId: 'command-preset-select', name: findPreset(serial)?.name } as const;
  void loadPresetFromList(serial, (reason) => describeKeyFailure(reason, subject));
}

async function settleDeletion({ resp, extra }: CommandResult<PresetDeletion>): Promise<void> {
  if (!resp || !extra) return;
  const failure = await confirmDeletion(extra.body, Promise.resolve(resp));
  const subject = { actionId: 'command-preset-delete', name: extra.names.join(', ') } as const;
  if (failure) toast.error(describeKeyFailure(describeRefusal(failure), subject));
}

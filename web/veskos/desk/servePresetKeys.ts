import { toast } from '../../kit/toast/toast';
import { describeRefusal } from '../api/changes/tellRefusal';
import { PresetCommandCode } from '../foundation/enums/commands';
import { formatMessage } from '../foundation/messages/lookup';
import { stopAll } from '../foundation/utils/stopAll';
import { confirmDeletion } from '../scenes/list/changePresets';
import { findPreset } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { viewLoadedScreens } from '../scenes/load/viewLoadedScreens';
import { isSavingPreset, presetDialogAtom } from '../scenes/panel/presetDialog';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import type { PresetDeletion, PresetKeyPress, PresetPlayedElsewhere } from '../worker/commands/PresetCommand';
import { type CommandResult, type KeyNotice, PageMessageKind, ResultAction } from '../worker/protocol';
import { noteClicks } from './clicksSincePress';
import { describeKeyFailure } from './handleWorkerMessages';

/** Serves the keys that load and delete presets, on the page's side. Gives the function that ends it. */
export function servePresetKeys(bridge: ConsoleWorkerBridge): () => void {
  const targets = noteClicks(({ loadToState }) => loadToState);
  const stop = bridge.listen((message) => {
    if (message.type !== PageMessageKind.preset) return;
    const { tag, data } = message.payload;
    if (data.action === ResultAction.selectedScreenSync) {
      viewLoadedScreens((data.extra as PresetPlayedElsewhere).screenGuids);
    } else if (tag === PresetCommandCode.playPreset) {
      const press = data.extra as PresetKeyPress | KeyNotice | undefined;
      if (press && 'serial' in press) servePress(press, targets.haveComeSince(press.pressedAtMs));
    } else if (data.resp) void settleDeletion(data as CommandResult<PresetDeletion>);
  });
  return stopAll(stop, targets.stop);
}

/**
 * Loads the preset of a key, or takes it for the target if the save dialog is open and the desk did not know of it. A
 * preset that was meant for the preview must not go on air because a later click was taken up first.
 */
function servePress({ serial, isMeantToLoad }: PresetKeyPress, isOtherRegion: boolean): void {
  const subject = { actionId: 'command-preset-select', name: findPreset(serial)?.name } as const;
  const explain = (reason: string) => describeKeyFailure(reason, subject);
  if (isSavingPreset() && !isMeantToLoad) presetDialogAtom.set({ kind: 'save', serial });
  else if (isOtherRegion) toast.warning(explain(formatMessage({ id: 'preset-target-changed' })));
  else void loadPresetFromList(serial, explain);
}

async function settleDeletion({ resp, extra }: CommandResult<PresetDeletion>): Promise<void> {
  if (!resp || !extra) return;
  const failure = await confirmDeletion(extra.body, Promise.resolve(resp));
  const subject = { actionId: 'command-preset-delete', name: extra.names.join(', ') } as const;
  if (failure) toast.error(describeKeyFailure(describeRefusal(failure), subject));
}

import { useEffect, useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { deleteScenes, findNameFlaw, renameScene } from '../list/changePresets';
import { findPreset, isSamePreset, presetsAtom } from '../list/presets';
import { PresetNameField } from './PresetNameField';
import { closePresetDialog, type PresetDialog, presetDialogAtom } from './presetDialog';
import { SavePresetDialog } from './SavePresetDialog';

/** More names than these are only counted. */
const NAMES_SHOWN = 6;

/**
 * The open dialog about presets. It stands outside their panel, because the desk's SAVE key works while that is folded
 * away.
 */
export function PresetDialogs() {
  const dialog = useAtomValue(presetDialogAtom);
  const [saveCount, countSave] = useState(0);
  useEffect(() => closePresetDialog, []);
  if (!dialog) return null;
  if (dialog.kind === 'save') {
    // While a preset is being saved, a key of the desk may name another target. That gets a preset of its own, next.
    const end = () => (isEqual(presetDialogAtom.get(), dialog) ? closePresetDialog() : countSave(saveCount + 1));
    return <SavePresetDialog key={saveCount} target={dialog} onClose={end} />;
  }
  return dialog.kind === 'rename' ? <RenameDialog serial={dialog.serial} /> : <DeleteDialog dialog={dialog} />;
}

/**
 * Keeps the presets with these serials as they were when a dialog opened. Gives them with a function that knows them
 * again: another console may have given one of the serials to a new preset since, and the dialog is not about that.
 */
function useAskedPresets(serials: readonly number[]) {
  const [asked] = useState(() => presetsAtom.get().filter(({ serial }) => serials.includes(serial)));
  const isAsked = (preset: AggregatedPreset) => asked.some((one) => isSamePreset(one, preset));
  return { asked, isAsked };
}

function RenameDialog({ serial }: { serial: number }) {
  const formatMessage = useFormatMessage();
  const { asked, isAsked } = useAskedPresets([serial]);
  const preset = useAtomValue(presetsAtom).find((one) => one.serial === serial && isAsked(one));
  const [typed, setTyped] = useState<string>();
  const name = typed ?? (preset ?? asked[0])?.name ?? '';
  const flawId = preset ? findNameFlaw(name, serial) : 'preset-gone';
  const flaw = flawId && formatMessage({ id: flawId });
  return (
    <ActionDialog
      titleId="preset-rename-title"
      obstacle={flaw}
      act={() => preset && renameScene(preset, name.trim())}
      onClose={closePresetDialog}
    >
      {(submit) => <PresetNameField value={name} flaw={flaw} onChange={setTyped} onEnter={submit} />}
    </ActionDialog>
  );
}

function DeleteDialog({ dialog }: { dialog: Extract<PresetDialog, { kind: 'delete' }> }) {
  const formatMessage = useFormatMessage();
  const { asked, isAsked } = useAskedPresets(dialog.serials);
  /** The presets that the question is about. After a failure those are the ones that have stayed. */
  const [left, setLeft] = useState(asked);

  async function remove() {
    const named = presetsAtom.get().filter(({ serial }) => asked.some((one) => one.serial === serial));
    const failure = await deleteScenes(named.filter(isAsked));
    if (failure) {
      setLeft(asked.filter(({ serial }) => findPreset(serial)));
      return failure;
    }
    if (!named.every(isAsked)) return formatMessage({ id: 'preset-gone' });
    // Who has closed the question of a slow device goes on in the list, where a press may be about to tick a preset.
    if (presetDialogAtom.get() === dialog) dialog.onDeleted?.();
    return undefined;
  }

  const names = left.slice(0, NAMES_SHOWN).map(({ name }) => name);
  return (
    <ActionDialog titleId="command-preset-delete" okId="delete" isDangerous act={remove} onClose={closePresetDialog}>
      <strong>
        {names.join(', ')}
        {left.length > names.length && ` … (${left.length})`}
      </strong>
      <p>{formatMessage({ id: left.length > 1 ? 'preset-delete-muti-tips' : 'preset-delete-tips' })}</p>
    </ActionDialog>
  );
}

import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import type { SaveTarget } from '../save/savePreset';

export type PresetDialog =
  /** Saves a preset. While this dialog is open, the desk is in its save mode, and a preset key names the target. */
  | ({ kind: 'save' } & SaveTarget)
  | { kind: 'rename'; serial: number }
  | { kind: 'delete'; serials: readonly number[]; onDeleted?(): void };

export const presetDialogAtom = ownedBy('project', createAtom<PresetDialog | undefined>('preset-dialog', undefined));

export const closePresetDialog = () => presetDialogAtom.set(undefined);

export const isSavingPreset = () => presetDialogAtom.get()?.kind === 'save';

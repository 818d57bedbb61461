import { basename } from 'node:path';
import { getStore } from '../core/store';
import type { LostFile } from '../core/tool/writeWhole';
import type { Shell } from './shell';

/** Names files that could not be saved, each in a box. Resolves once the operator has closed them all. */
export const tellLostFiles = ({ platform }: Shell, lost: readonly LostFile[]) =>
  Promise.allSettled(lost.map(([path, reason]) => platform.dialogs.showUnsavedFile(basename(path), reason)));

/** Names the files that a crash has cut off before this start. They stay noted until that has been read. */
export async function tellFilesOfCrash(shell: Shell): Promise<void> {
  const lost = getStore().get('unsavedFiles') ?? [];
  if (lost.length === 0 || shell.quitting.signal.aborted) return;
  await tellLostFiles(shell, lost);
  getStore().set({ unsavedFiles: [] });
}

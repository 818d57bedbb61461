import { basename } from 'node:path';
import type { Platform } from '../../platform/index';
import { appLog, warnOf } from '../log';
import { getStore } from '../store';
import type { LostFile } from '../tool/writeWhole';

const listNoted = () => getStore().get('unsavedFiles') ?? [];

/** Notes files that could not be saved, until the operator has read of them. That may be after the next start. */
export function noteLostFiles(lost: readonly LostFile[]): void {
  for (const file of lost) appLog.error('[app] not saved:', ...file);
  if (lost.length > 0) getStore().set({ unsavedFiles: [...listNoted(), ...lost] });
}

/** Names the noted files, each in a box, and forgets them once all boxes have been closed before it is too late. */
export async function tellLostFiles({ dialogs }: Platform, tooLate?: AbortSignal): Promise<void> {
  const told = listNoted();
  try {
    await Promise.all(told.map(([path, reason]) => dialogs.showUnsavedFile(basename(path), reason)));
    if (told.length === 0 || tooLate?.aborted) return;
    getStore().set({ unsavedFiles: listNoted().filter((file) => !told.includes(file)) });
  } catch (error) {
    warnOf('[app] no box for the files that are lost:')(error);
  }
}

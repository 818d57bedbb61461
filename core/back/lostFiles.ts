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

/** Names the noted files, each in a box, and forgets those of which the operator has read. */
export async function tellLostFiles({ dialogs }: Platform): Promise<void> {
  async function tell(file: LostFile): Promise<void> {
    const [path, reason] = file;
    if (!(await dialogs.showUnsavedFile(basename(path), reason))) return;
    getStore().set({ unsavedFiles: listNoted().filter((other) => other !== file) });
  }
  await Promise.all(listNoted().map(tell)).catch(warnOf('[app] no box for the files that are lost:'));
}

import { basename } from 'node:path';
import type { Platform } from '../../platform/index';
import { appLog, warnOf } from '../log';
import { getStore } from '../store';
import type { LostFile } from '../tool/writeWhole';

const listLost = () => getStore().get('unsavedFiles') ?? [];

/** Notes files that could not be saved, until the operator has read of them. That may be after the next start. */
export function noteLostFiles(lost: readonly LostFile[]): void {
  for (const file of lost) appLog.error('[app] not saved:', ...file);
  if (lost.length > 0) getStore().set({ unsavedFiles: [...listLost(), ...lost] });
}

/** Shows a box for each noted error, and forgets those that the operator has read. */
export async function tellUnreadErrors({ dialogs }: Platform): Promise<void> {
  const store = getStore();
  async function tellLost(file: LostFile): Promise<void> {
    const [path, reason] = file;
    if (!(await dialogs.showUnsavedFile(basename(path), reason))) return;
    store.set({ unsavedFiles: listLost().filter((other) => other !== file) });
  }
  async function tellCrashes(): Promise<void> {
    const box = store.get('crashBox');
    if (box && (await dialogs.showErrorBox(...box))) store.set({ crashBox: undefined });
  }
  await Promise.all([...listLost().map(tellLost), tellCrashes()]).catch(warnOf('[app] no box for an error:'));
}

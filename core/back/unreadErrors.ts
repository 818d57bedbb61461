import { basename } from 'node:path';
import type { Platform } from '../../platform/index';
import { appLog, warnOf } from '../log';
import { getStore, type UnsavedFile } from '../store';
import { findLoss, listUnsaved, strikeOff } from '../tool/writeWhole';

/** Shows a box for each noted error, and forgets those that the operator has read. The others come again. */
export async function tellUnreadErrors({ dialogs }: Platform): Promise<void> {
  const store = getStore();
  async function tellLost(file: UnsavedFile): Promise<void> {
    const reason = await findLoss(file);
    if (reason) appLog.error('[app] not saved:', file.path, reason);
    if (!reason || (await dialogs.showUnsavedFile(basename(file.path), reason))) strikeOff(file);
  }
  async function tellCrashes(): Promise<void> {
    const box = store.get('crashBox');
    if (box && (await dialogs.showErrorBox(...box))) store.set({ crashBox: undefined });
  }
  await Promise.all([...listUnsaved().map(tellLost), tellCrashes()]).catch(warnOf('[app] no box for an error:'));
}

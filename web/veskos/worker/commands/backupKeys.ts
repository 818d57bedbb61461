import type { BizDataModel } from '../businessModel';
import type { KeyModule } from '../ConsoleWorker';
import { WorkerMessageType } from '../protocol';

/** Hands the backup keys to the page, which alone changes the backup pairs of devices. */
export const createBackupKeys = (model: BizDataModel): KeyModule => ({
  commandDispatcher({ payload }) {
    const { id, type, deviceSN, parentId } = payload ?? {};
    if (!deviceSN) return;
    const source = { id: Number(id), type: Number(type), deviceSN, parentId: parentId as number | undefined };
    model.postToPage({ type: WorkerMessageType.BackupKey, payload: source });
  },
});

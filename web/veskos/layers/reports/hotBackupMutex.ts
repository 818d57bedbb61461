import * as v from 'valibot';
import { recordOf } from '../../api/contract/fields';
import { atEnd } from '../../api/stores/owners';
import { withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { logger } from '../../foundation/logging/logger';
import { DBManager } from '../../foundation/storage/dbManager';
import type { FailedBackupSwitch } from '../../foundation/types/sourceBackup';
import type { HotBackupMutex } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';

const STORAGE_KEY = 'inputBackupMutexTips';

const ENTRY = v.object({
  nodeInfo: v.looseObject({ sn: v.string() }),
  switchInfo: v.nullish(v.array(recordOf<FailedBackupSwitch>()), []),
});

let restored: Promise<void> = Promise.resolve(); // @owner page

/** Joins entries to what is stored, as a list that has one for each device. The last one counts. */
function joinStored(stored: unknown, entries: readonly HotBackupMutex[]): HotBackupMutex[] {
  const { success, output } = v.safeParse(v.array(ENTRY), stored);
  return join(...(success ? output : []), ...entries);
}

const join = (...entries: HotBackupMutex[]) => [...new Map(entries.map((one) => [one.nodeInfo.sn, one])).values()];

/**
 * Brings back the stored reasons why backup sources did not take over. No request gives these reasons, so they must
 * outlast the page.
 */
export function restoreHotBackupMutexData(): void {
  restored = DBManager.getInstance()
    .getItem(STORAGE_KEY)
    .then((stored) => {
      const { hotBackupMutexData: reported, setHotBackupMutexData } = useEditorStore.getState();
      if (stored) setHotBackupMutexData(joinStored(stored, reported));
    });
}

export const hotBackupMutexHandlers: ReportHandlers = {
  [Tag.hotBackupMutexTag]: withBody(ENTRY, (entry) => {
    keepHotBackupMutexData(join(...useEditorStore.getState().hotBackupMutexData, entry));
  }),
};

/** Forgets why some backups of a device did not take over, also for the next start of the page. */
export function dropFailedSwitches(sn: string, isDropped: (failure: FailedBackupSwitch) => boolean): void {
  const { hotBackupMutexData } = useEditorStore.getState();
  keepHotBackupMutexData(
    hotBackupMutexData.map((entry) =>
      entry.nodeInfo.sn === sn
        ? { ...entry, switchInfo: entry.switchInfo.filter((failure) => !isDropped(failure)) }
        : entry,
    ),
  );
}

// The layers of which the reasons speak are gone by then.
atEnd('contents', (sn) => dropFailedSwitches(sn, () => true));

function keepHotBackupMutexData(data: readonly HotBackupMutex[]): void {
  useEditorStore.getState().setHotBackupMutexData(data);
  restored
    .then(() =>
      DBManager.getInstance().changeItem(STORAGE_KEY, (stored) =>
        joinStored(stored, useEditorStore.getState().hotBackupMutexData),
      ),
    )
    .catch((error) => logger.error('[hotBackupMutex] the reasons were not saved', error));
}

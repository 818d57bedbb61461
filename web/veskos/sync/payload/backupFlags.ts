import { LayerSourceType } from '../../foundation/enums/source';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { isCropRecord, isInterfaceRecord } from './inputRecords';

/**
 * Sets the backup flags of the sources of one device. A main source has a backup when its key can switch the pair: by
 * hand always, else while both have a signal.
 */
export function withBackupFlags(
  records: readonly PanelInputRecord[],
  setting: SourceBackupSetting | undefined,
): PanelInputRecord[] {
  const pairs = setting?.enable ? setting.backup : [];
  return records.map((record) => {
    if (!isInterfaceRecord(record) && !isCropRecord(record)) return record;
    const pair = pairs?.find(({ primarySourceId: id, primarySourceType: type }) => isSource(record, id, type));
    if (!pair) return { ...record, hasBackup: toOnOff(false), isBackup: toOnOff(false) };

    const { backupSourceId, backupSourceType } = pair;
    const standIn = records.find((other) => isSource(other, backupSourceId, backupSourceType));
    const canSwitch = pair.switchMode || (record.signal && standIn?.signal);
    return {
      ...record,
      hasBackup: toOnOff(!pair.parentId && pair.primarySourceId && backupSourceId && canSwitch),
      isBackup: toOnOff(
        backupSourceId && pair.usingSourceId === backupSourceId && pair.usingSourceType === backupSourceType,
      ),
    };
  });
}

const isSource = (record: PanelInputRecord, id: number, type: LayerSourceType) =>
  record.id === id && (type === LayerSourceType.crop ? isCropRecord(record) : isInterfaceRecord(record));

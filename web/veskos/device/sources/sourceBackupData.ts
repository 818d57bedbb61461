import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropSourceRecord } from '../../foundation/types/source';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';

export type BackupData = ReturnType<typeof toBackupData>;

export interface InterfaceWithBackup extends InterfaceRecord {
  backupData?: BackupData;
  crops: (CropSourceRecord & { backupData?: BackupData })[];
}

const { input, crop } = LayerSourceType;

/**
 * Adds to each input and crop the backup pair that it belongs to. A pair consists of a main source and its backup. An
 * input gets only a pair whose main source it is, but a crop also gets one whose backup it is.
 */
export function attachSourceBackupData(
  interfaces: readonly InterfaceRecord[],
  pairs: readonly SourceBackupRecord[],
): InterfaceWithBackup[] {
  if (pairs.length === 0) return [...interfaces];
  return interfaces.map((record) => {
    const crops = (record.crops ?? []).map((source) =>
      withPair(
        source,
        pairs.find((pair) => isPrimary(pair, crop, source.cropId) || isBackup(pair, crop, source.cropId)),
      ),
    );
    return withPair(
      { ...record, crops },
      pairs.find((pair) => isPrimary(pair, input, record.interfaceId)),
    );
  });
}

const isPrimary = (pair: SourceBackupRecord, type: LayerSourceType, id: number) =>
  pair.primarySourceType === type && pair.primarySourceId === id;

const isBackup = (pair: SourceBackupRecord, type: LayerSourceType, id: number) =>
  pair.backupSourceType === type && pair.backupSourceId === id;

const withPair = <Source>(source: Source, pair: SourceBackupRecord | undefined) =>
  pair ? { ...source, backupData: toBackupData(pair) } : source;

const toBackupData = (pair: SourceBackupRecord) => ({
  primarySourceId: pair.primarySourceId ?? 0,
  primarySourceType: pair.primarySourceType,
  backupSourceId: pair.backupSourceId ?? 0,
  backupSourceType: pair.backupSourceType,
  usingSourceId: pair.usingSourceId ?? 0,
  usingSourceType: pair.usingSourceType,
  switchMode: pair.switchMode,
  primaryFirst: pair.primaryFirst,
  id: pair.id,
  parentId: pair.parentId,
});

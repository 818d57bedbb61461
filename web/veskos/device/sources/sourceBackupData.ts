import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropSourceRecord } from '../../foundation/types/source';
import type { SourceBackupRecord, SourceBackupSetting } from '../../foundation/types/sourceBackup';

export type BackupData = ReturnType<typeof toBackupData>;

export interface InterfaceWithBackup extends InterfaceRecord {
  backupData?: BackupData;
  crops: (CropSourceRecord & { backupData?: BackupData })[];
}

interface BackupQuestion {
  interfaces: readonly InterfaceRecord[] | undefined;
  sourceBackup?: SourceBackupSetting;
  /** The `sourceBackup` sections, for interfaces of several devices. */
  devicesSourceBackup?: readonly { sn: string; data?: { sourceBackup?: SourceBackupSetting } }[];
}

const { input, crop } = LayerSourceType;

/**
 * Adds to each input and crop the backup pair that it belongs to. A pair consists of a main source and its backup. An
 * input gets only a pair whose main source it is, but a crop also gets one whose backup it is.
 */
export function attachSourceBackupData(question: BackupQuestion): InterfaceWithBackup[] {
  const { interfaces = [], sourceBackup, devicesSourceBackup } = question;
  return interfaces.map((record) => {
    const setting = sourceBackup ?? devicesSourceBackup?.find(({ sn }) => sn === record.sn)?.data?.sourceBackup;
    const pairs = setting?.backup ?? [];
    if (pairs.length === 0) return record;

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

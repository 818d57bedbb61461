import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';

/** Addresses one of the two sources of a pair. */
export enum SourceBackupRole {
  main = 0,
  backup = 1,
}

/** Finds the source on air. A device that chooses by itself counts as showing the main source until it reports. */
export const getRoleOnAir = (
  pair: Pick<SourceBackupRecord, 'usingSourceId' | 'usingSourceType' | 'backupSourceId' | 'backupSourceType'>,
): SourceBackupRole =>
  pair.usingSourceId === pair.backupSourceId && pair.usingSourceType === pair.backupSourceType
    ? SourceBackupRole.backup
    : SourceBackupRole.main;

export const putOnAir = (row: SourceBackupRecord, role: SourceBackupRole): SourceBackupRecord =>
  role === SourceBackupRole.backup
    ? { ...row, usingSourceId: row.backupSourceId, usingSourceType: row.backupSourceType }
    : { ...row, usingSourceId: row.primarySourceId, usingSourceType: row.primarySourceType };

/** Whether a row belongs to a pair. Some devices give pairs no ids, so there the main source names the pair. */
export const isSamePair = (row: SourceBackupRecord, pair: SourceBackupRecord): boolean =>
  pair.id === undefined
    ? row.primarySourceId === pair.primarySourceId && row.primarySourceType === pair.primarySourceType
    : row.id === pair.id;

/** Whether a row is that of a crop of the pair's source. Such a row follows every change of the pair. */
export const isCropRowOf = ({ parentId }: SourceBackupRecord, pair: SourceBackupRecord): boolean =>
  parentId !== undefined && parentId === pair.id;

/** Changes a pair together with its crop rows. */
export const changeFamily = (
  rows: readonly SourceBackupRecord[],
  pair: SourceBackupRecord,
  change: (row: SourceBackupRecord) => SourceBackupRecord,
): SourceBackupRecord[] => rows.map((row) => (isSamePair(row, pair) || isCropRowOf(row, pair) ? change(row) : row));

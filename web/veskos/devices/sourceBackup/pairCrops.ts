import { matchesBackupPair } from '../../device/connectors/sourceCapacity';
import type { BackupChange } from '../../device/settings/changeSourceBackup';
import { getRoleOnAir, isCropRowOf, putOnAir } from '../../device/sources/backupPairRules';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropSourceRecord } from '../../foundation/types/source';
import type { SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import { createPairId } from './pairChanges';

const { input } = LayerSourceType;
const crop = LayerSourceType.crop;

interface CropPairs {
  rows: Pair[];
  /** The pairs that some of these crops have already. They would go. */
  replaced: Pair[];
}

const holdsCrop = ({ primarySourceId, primarySourceType, backupSourceId, backupSourceType }: Pair, cropId: number) =>
  (primarySourceType === crop && primarySourceId === cropId) ||
  (backupSourceType === crop && backupSourceId === cropId);

/**
 * Pairs the crops of a main input with those of its backup, in their order. `mayShare` lets one crop of the backup
 * stand in for several.
 */
export function pairCrops(
  pair: Pair,
  rows: readonly Pair[],
  interfaces: readonly InterfaceRecord[],
  mayShare: boolean,
): CropPairs {
  const listCrops = (id: number, type: LayerSourceType): readonly CropSourceRecord[] =>
    (type === input && interfaces.find(({ interfaceId }) => interfaceId === id)?.crops) || [];
  const mainCrops = listCrops(pair.primarySourceId, pair.primarySourceType);
  const backupCrops = listCrops(pair.backupSourceId, pair.backupSourceType);
  const lastBackup = backupCrops.at(-1);
  // Without an id, no crop row could name the pair.
  if (!lastBackup || pair.id === undefined) return { rows: [], replaced: [] };

  const replaced = rows.filter(
    (row) => row.parentId === undefined && [...mainCrops, ...backupCrops].some(({ cropId }) => holdsCrop(row, cropId)),
  );
  const kept = replaced.length > 0 ? [] : rows.filter((row) => isCropRowOf(row, pair));
  const wantedCount = mayShare ? mainCrops.length : Math.min(mainCrops.length, backupCrops.length);
  const taken = new Set(kept.map(({ backupSourceId }) => backupSourceId));
  const baseId = createPairId();
  const made: Pair[] = [];
  for (const [place, main] of mainCrops.entries()) {
    if (kept.length + made.length >= wantedCount) break;
    if (kept.some(({ primarySourceId }) => primarySourceId === main.cropId)) continue;
    const opposite = backupCrops[place] ?? lastBackup;
    // The opposite crop may already stand in for another one, after a row was deleted or changed by hand.
    const free = mayShare ? opposite : [opposite, ...backupCrops].find(({ cropId }) => !taken.has(cropId));
    if (!free) break;
    taken.add(free.cropId);
    made.push(toCropRow(pair, baseId + made.length + 1, main, free));
  }
  return { rows: made, replaced };
}

const toCropRow = (pair: Pair, id: number, main: CropSourceRecord, backup: CropSourceRecord): Pair => {
  const { switchMode, primaryFirst } = pair;
  const row: Pair = {
    id,
    parentId: pair.id,
    switchMode,
    primaryFirst,
    primarySourceId: main.cropId,
    primarySourceType: crop,
    primarySourceName: main.name,
    backupSourceId: backup.cropId,
    backupSourceType: crop,
    backupSourceName: backup.name,
    usingSourceId: main.cropId,
    usingSourceType: crop,
  };
  return putOnAir(row, getRoleOnAir(pair));
};

/**
 * Makes the change that adds crop rows to a pair. A crop has one backup, so rows that would give it a second one go.
 * The pair may have switched over since the rows were made, and they follow it.
 */
export const putCropRows =
  (added: readonly Pair[]): BackupChange =>
  (setting) => {
    const pair = setting.backup.find(({ id }) => id !== undefined && id === added[0]?.parentId);
    if (!pair) return setting;
    const { switchMode, primaryFirst } = pair;
    const following = added.map((row) => putOnAir({ ...row, switchMode, primaryFirst }, getRoleOnAir(pair)));
    const isReplaced = (row: Pair) =>
      added.some((one) =>
        row.parentId === undefined
          ? holdsCrop(row, one.primarySourceId) || holdsCrop(row, one.backupSourceId)
          : matchesBackupPair(row, one) || holdsMain(row, one),
      );
    return { ...setting, backup: [...setting.backup.filter((row) => !isReplaced(row)), ...following] };
  };

const holdsMain = (row: Pair, { primarySourceId, parentId }: Pair) =>
  row.parentId === parentId && row.primarySourceId === primarySourceId;

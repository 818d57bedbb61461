// Finds how much a source carries. It may be a crop of an input, and an input may be linked from another device.
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import type { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { deviceManager } from '../core/DeviceManager';
import { findSourceInterface } from '../sources/findSourceInterface';
import { isLinked } from './inputGroups';

type Interfaces = readonly InterfaceRecord[];

const PAIR_FIELDS = ['primarySourceId', 'primarySourceType', 'backupSourceId', 'backupSourceType'] as const;

type PairFields = Pick<SourceBackupRecord, (typeof PAIR_FIELDS)[number]>;

/** A line of the table of backups. The lines below it are for crops. */
export interface BackupRow extends PairFields {
  id?: number;
  children?: readonly BackupRow[];
}

/** One end of a pair. A pair that was never stored has no id. */
export interface PairReference extends PairFields {
  id?: number;
  type: 'main' | 'backup';
}

/** Finds the capacity of an interface. That of a linked one may only be known at the source's own device. */
export function getMaxCapacity(record: InterfaceRecord | undefined): ConnectorCapacity | undefined {
  const own = record?.auxiliaryInfo.connectorInfo.capacity;
  if (!record || !isLinked(record) || own) return own;
  const { identify, sourceId } = record.linkInfo.sourceInfo ?? {};
  try {
    const atOrigin = identify && deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.interfaceList);
    const origin = atOrigin ? atOrigin.find(({ interfaceId }) => interfaceId === sourceId) : undefined;
    return origin?.auxiliaryInfo.connectorInfo.capacity || own;
  } catch (error) {
    logger.error('[getMaxCapacity] 获取 Link 源容量失败', { error });
    return own;
  }
}

/** Whether a line is this pair, or has it among the lines below it. */
export const matchesBackupPair = (row: BackupRow, other: PairFields): boolean =>
  PAIR_FIELDS.every((field) => row[field] === other[field]) ||
  Boolean(row.children?.some((child) => matchesBackupPair(child, other)));

/** Finds the input of the source at the other end of a pair. */
function findPeer(row: BackupRow | undefined, { type }: PairReference, interfaces: Interfaces) {
  if (!row) return undefined;
  return type === 'main'
    ? findSourceInterface(row.backupSourceId, row.backupSourceType, interfaces)
    : findSourceInterface(row.primarySourceId, row.primarySourceType, interfaces);
}

const findById = (rows: readonly BackupRow[], { id }: PairReference) =>
  id === undefined ? undefined : rows.find((row) => row.id === id);

/** Finds what the other source of a pair carries. Both must carry the same. */
export function getBackupPeerCapacity(rows: readonly BackupRow[], interfaces: Interfaces, pair: PairReference) {
  const isSame = (row: BackupRow) => PAIR_FIELDS.every((field) => row[field] === pair[field]);
  const row = pair.id === undefined ? rows.find(isSame) : findById(rows, pair);
  const capacity = getMaxCapacity(findPeer(row, pair, interfaces));
  return capacity === ConnectorCapacity.invalid ? undefined : capacity;
}

/** Whether an interface is the other source of a pair. */
export const isBackupPeerInterface = (
  { interfaceId }: InterfaceRecord,
  rows: readonly BackupRow[],
  interfaces: Interfaces,
  pair: PairReference,
): boolean => findPeer(findById(rows, pair), pair, interfaces)?.interfaceId === interfaceId;

const UNKNOWN_CAPACITY = -1;

export const getSourceCapacity = (sourceId: number, sourceType: LayerSourceType, interfaces: Interfaces): number =>
  findSourceInterface(sourceId, sourceType, interfaces)?.auxiliaryInfo.connectorInfo.capacity ?? UNKNOWN_CAPACITY;

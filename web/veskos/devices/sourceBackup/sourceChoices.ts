import { toCapacityRecords } from '../../device/connectors/capacityRecords';
import { isPluggedIn } from '../../device/connectors/cardConnectors';
import { getDeviceInputList, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { isLinked } from '../../device/connectors/inputGroups';
import { getBackupPeerCapacity, getMaxCapacity, isBackupPeerInterface } from '../../device/connectors/sourceCapacity';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { isCropRowOf, SourceBackupRole as Role } from '../../device/sources/backupPairRules';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { getSourceName } from '../../device/sources/sourceName';
import { InterfaceType, type SignalState } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord, SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { BackupSourceType, SourceBackupRecord as Pair } from '../../foundation/types/sourceBackup';
import type { BackupSource } from './pairChanges';

const { input, crop } = LayerSourceType;

/** An entry of a source picker: an input, or with a parent a crop of it. */
export interface SourceChoice {
  /** The id of an input, or the ids of an input and its crop, joined by a dash. */
  key: string;
  source: BackupSource;
  state: SignalState;
  isLinked: boolean;
  /** Whether the input cannot be chosen itself, and only leads to its crops. */
  isTaken: boolean;
  crops: SourceChoice[];
}

/** Lists the inputs that can stand in for each other, in the order of the device. */
export function listPairableInputs(device: DeviceRecord | undefined): InterfaceRecord[] {
  if (!device) return [];
  const cards = readDeviceSubcardList(device.sn);
  const own = getDeviceInputList(device).data.filter(
    (record) => record.auxiliaryInfo.connectorInfo.type !== InterfaceType.MosaicSource && isPluggedIn(record, cards),
  );
  return [...own, ...getLinkedInterfaces(device.sn).map(withOriginSignal)];
}

/** Whether two inputs could make a pair at all. */
export function canHavePair(inputs: readonly InterfaceRecord[], mayMixCapacities: boolean): boolean {
  if (mayMixCapacities) return inputs.length > 1;
  const capacities = toCapacityRecords(inputs).map(({ capacityMode }) => capacityMode);
  return capacities.some((capacity, place) => capacities.indexOf(capacity) !== place);
}

function toChoice(record: InterfaceRecord, id: number, type: BackupSourceType): SourceChoice {
  const { interfaceId, state } = record;
  return {
    key: type === crop ? `${interfaceId}-${id}` : String(id),
    source: { id, type, name: getSourceName([record], id, type) },
    state,
    isLinked: isLinked(record),
    isTaken: false,
    crops: [],
  };
}

/** Gives a source as pickers show it, or nothing when it is gone. */
export function findSourceChoice(
  id: number,
  type: BackupSourceType,
  interfaces: readonly InterfaceRecord[],
): SourceChoice | undefined {
  const record = findSourceInterface(id, type, interfaces);
  return record && toChoice(record, id, type);
}

/** Lists what a crop row can have as its backup: the crops of the input that backs up its pair. */
export function listCropChoices({ backupSourceId, backupSourceType }: Pair, interfaces: readonly InterfaceRecord[]) {
  const record = findSourceInterface(backupSourceId, backupSourceType, interfaces);
  return record?.crops.map(({ cropId }) => toChoice(record, cropId, crop)) ?? [];
}

interface PickerQuestion {
  pair: Pair;
  role: Role;
  /** All pairs of the device, this one among them. */
  rows: readonly Pair[];
  /** The pairs that are not shown. */
  lost: readonly Pair[];
  inputs: readonly InterfaceRecord[];
  mayMixCapacities: boolean;
}

/**
 * Lists what can be chosen for one side of a pair: sources that are in no other pair, and as large as the other side. A
 * main source whose backup is gone can get another one.
 */
export function listSourceChoices({
  pair,
  role,
  rows,
  lost,
  inputs,
  mayMixCapacities,
}: PickerQuestion): SourceChoice[] {
  const own = role === Role.main ? [pair.primarySourceType, pair.primarySourceId] : backupOf(pair);
  const taken = new Set(
    rows.flatMap((row) => {
      const backup = backupOf(row).join(' ');
      const isFree = role === Role.main && lost.includes(row);
      return isFree ? backup : [`${row.primarySourceType} ${row.primarySourceId}`, backup];
    }),
  );
  taken.delete(own.join(' '));

  const reference = { ...pair, type: role === Role.main ? 'main' : 'backup' } as const;
  const capacity = mayMixCapacities ? undefined : getBackupPeerCapacity(rows, inputs, reference);
  return inputs.flatMap((record) => {
    const { interfaceId, crops } = record;
    const isPeer = isBackupPeerInterface(record, rows, inputs, reference);
    if (isPeer || (capacity !== undefined && getMaxCapacity(record) !== capacity)) return [];
    const choices = [
      toChoice(record, interfaceId, input),
      ...crops.map(({ cropId }) => toChoice(record, cropId, crop)),
    ].map((choice) => ({ ...choice, isTaken: taken.has(`${choice.source.type} ${choice.source.id}`) }));
    const [whole, ...parts] = choices;
    const free = parts.filter(({ isTaken }) => !isTaken);
    return !whole || (whole.isTaken && free.length === 0) ? [] : { ...whole, crops: free };
  });
}

const backupOf = ({ backupSourceType, backupSourceId }: Pair) => [backupSourceType, backupSourceId];

/** Whether a source is there: its input or crop exists, and the card is in its slot. */
function isPresent(
  id: number,
  type: LayerSourceType,
  interfaces: readonly InterfaceRecord[],
  cards: readonly SubcardRecord[],
): boolean {
  const found = findSourceInterface(id, type, interfaces);
  return found !== undefined && (isLinked(found) || isPluggedIn(found, cards));
}

export interface PairBranch {
  pair: Pair;
  crops: Pair[];
}

/** Lists the pairs that the table leaves out, since the card of a source was pulled. */
export const listLostPairs = (rows: readonly Pair[], branches: readonly PairBranch[]): Pair[] =>
  rows.filter((row) => row.parentId === undefined && !branches.some(({ pair }) => pair === row));

/**
 * Lists the pairs, each with its crop rows. Those of a source that is gone are left out, but the device may keep them.
 */
export function toPairTree(
  rows: readonly Pair[],
  interfaces: readonly InterfaceRecord[],
  cards: readonly SubcardRecord[],
): PairBranch[] {
  const shown = rows.filter(
    ({ primarySourceId, primarySourceType, backupSourceId, backupSourceType }) =>
      isPresent(primarySourceId, primarySourceType, interfaces, cards) &&
      isPresent(backupSourceId, backupSourceType, interfaces, cards),
  );
  return shown
    .filter(({ parentId }) => parentId === undefined)
    .map((pair) => ({ pair, crops: shown.filter((row) => isCropRowOf(row, pair)) }));
}

// How a report about interfaces changes the records of one device's input tab.
import { type InputDevice, isLinked, isOfferedInput } from '../../device/connectors/inputGroups';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isCropRecord, isInterfaceRecord, toPanelInputRecords, toSignalFields } from './inputRecords';

type Records = readonly PanelInputRecord[];

/** A report may hold only the fields that have changed. */
export type ReportedInterface = Pick<InterfaceRecord, 'interfaceId'> & Partial<InterfaceRecord>;

const isWhole = (input: ReportedInterface): input is InterfaceRecord =>
  Boolean(input.general && input.auxiliaryInfo?.connectorInfo && input.state !== undefined);

/** Whether a connector is no source any more. It may be out of use, or copy or back up another one now. */
const isWithdrawn = (input: ReportedInterface, device: InputDevice) =>
  input.auxiliaryInfo?.connectorInfo?.workMode === ConnectorBackupRole.none ||
  (isWhole(input) && !isOfferedInput(input, device));

/** Removes connectors from the list of sources, and with them the crops of their pictures. */
export const withoutInterfaces = (records: Records, ids: readonly number[]): Records =>
  records.filter((record) => !ids.includes((isCropRecord(record) ? record.parentId : record.id) ?? Number.NaN));

/** `getSourceId` says which of the reported interfaces feeds a record. Crops follow their interface. */
export function withSignals(
  records: Records,
  reported: readonly ReportedInterface[],
  getSourceId: (record: PanelInputRecord) => number | undefined,
): Records {
  const signals = new Map<number | undefined, ReturnType<typeof toSignalFields>>();
  for (const record of records.filter(isInterfaceRecord)) {
    const sourceId = getSourceId(record);
    const state = reported.find(({ interfaceId }) => interfaceId === sourceId)?.state;
    if (state !== undefined) signals.set(record.id, toSignalFields(state));
  }
  if (signals.size === 0) return records;
  return records.map((record) => ({ ...record, ...signals.get(isCropRecord(record) ? record.parentId : record.id) }));
}

export function mergeInterfaces(
  records: Records,
  device: InputDevice & { sn: string },
  reported: readonly ReportedInterface[],
): Records {
  const withdrawnIds = reported.filter((input) => isWithdrawn(input, device)).map(({ interfaceId }) => interfaceId);
  const kept = withSignals(withoutInterfaces(records, withdrawnIds), reported, ({ id }) => id);

  const knownIds = new Set(records.filter(isInterfaceRecord).map(({ id }) => id));
  const added = reported
    .filter(isWhole)
    .filter(({ interfaceId }) => !knownIds.has(interfaceId) && !withdrawnIds.includes(interfaceId));
  if (added.length === 0) return kept;

  const linkedFirst = added.toSorted((a, b) => Number(isLinked(b)) - Number(isLinked(a)));
  const all = [...kept, ...toPanelInputRecords(device.sn, linkedFirst)];
  return [...all.filter(isInterfaceRecord).sort(byLinkAndPlace), ...all.filter(isCropRecord)];
}

const byLinkAndPlace = (a: PanelInputRecord, b: PanelInputRecord) =>
  Number(isLinked(b)) - Number(isLinked(a)) || (a.slotId ?? 0) - (b.slotId ?? 0) || (a.sortNum ?? 0) - (b.sortNum ?? 0);

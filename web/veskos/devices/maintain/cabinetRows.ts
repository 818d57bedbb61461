// The rules of the cabinet table: what a row shows, and which rows can be chosen.
import { isForbidden } from '../../device/capabilities/obstacles';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { type DeviceBusinessState, DeviceOccupant } from '../../foundation/enums/device';

/** A cabinet in the table. */
export interface CabinetMaintenanceRow {
  /** The key of the row. It is unique in the table, while cabinet ids are unique per device only. */
  cabinetId: string;
  cabinetID: number;
  /** The state of the last operation. */
  status: UpgradeState;
  manufacturer: string;
  modelName: string;
  receivingCardModelName: string;
  /** The version of the receiving card's firmware. */
  version: string;
  sn: string;
  ip: string;
  deviceName: string;
  slotID: number;
  /** The name of the slot with the sending card. */
  cardName: string;
  netportID: number;
  /** The port of the cabinet and its place along the cable, such as "Wall_P1_3". */
  position: string;
  /** The state of the device. One that has gone has none that is valid. */
  deviceStatus: DeviceBusinessState;
  deviceOccupyStatus: { status: DeviceOccupant };
}

export enum FormatReadState {
  unknown = 'unknown',
  formatReadingProgressing = 'formatReadingProgressing',
  formatReadingFinish = 'formatReadingFinish',
}

/** The format painter takes the configuration of one cabinet and gives it to others. */
export interface FormatPainter {
  isOn: boolean;
  /** The `cabinetId` of the source. */
  sourceId?: string;
  /** The model of the source's receiving card. It is kept here because the table may not list the source any more. */
  sourceModel?: string;
  reading: FormatReadState;
}

export type RowStyle = 'plain' | 'different-type' | 'disabled';

const { formatReadingProgressing, formatReadingFinish } = FormatReadState;
const RUNNING: readonly UpgradeState[] = [UpgradeState.waiting, UpgradeState.progressing, UpgradeState.restart];

export const isRunning = ({ status }: Pick<CabinetMaintenanceRow, 'status'>) => RUNNING.includes(status);

export function getCabinetRowStatus(
  { cabinetId, status }: Pick<CabinetMaintenanceRow, 'cabinetId' | 'status'>,
  { isOn, sourceId, reading }: FormatPainter,
): UpgradeState {
  const isSource = cabinetId === sourceId;
  if (isSource && reading === formatReadingProgressing) return UpgradeState.formatProgressing;
  if (isSource && isOn) return UpgradeState.formatFinish;
  // The outcome of an operation stays in view, with the painter or without it.
  if (status !== UpgradeState.normal) return status;
  return isOn && (sourceId !== undefined || reading === formatReadingFinish)
    ? UpgradeState.default
    : UpgradeState.normal;
}

export function getCabinetRowStyle(
  row: Pick<CabinetMaintenanceRow, 'status' | 'receivingCardModelName' | 'deviceStatus'>,
  { isOn, reading, sourceModel }: FormatPainter,
): RowStyle {
  if (isForbidden('upkeep', { status: row.deviceStatus })) return 'disabled';
  if (row.status === UpgradeState.restart) return 'different-type';
  const isOther = sourceModel && sourceModel !== row.receivingCardModelName;
  return isOn && reading === formatReadingFinish && isOther ? 'different-type' : 'plain';
}

/** Whether a row can be chosen for an operation. No receiving card may get the configuration of another model. */
export const isSelectable = (row: CabinetMaintenanceRow, painter: FormatPainter) =>
  !isRunning(row) &&
  getCabinetRowStyle(row, painter) === 'plain' &&
  row.deviceOccupyStatus.status !== DeviceOccupant.XServer &&
  !(painter.reading === formatReadingFinish && row.cabinetId === painter.sourceId);

/** Whether an operation runs on one of the rows, or on a device among theirs. Then they cannot be selected together. */
export const isAnyBusy = (rows: readonly CabinetMaintenanceRow[]) =>
  rows.some((row) => isRunning(row) || isForbidden('upkeep', { status: row.deviceStatus }));

/**
 * Gives the selection after a click on the check box of all rows that the search shows. It stays as it is while an
 * operation runs, or while a device among them is busy.
 */
export function selectAllCabinets(
  checked: boolean,
  rows: readonly CabinetMaintenanceRow[],
  selected: ReadonlySet<string>,
  painter: FormatPainter,
): ReadonlySet<string> {
  if (isAnyBusy(rows) || (painter.isOn && rows.length === 1)) return selected;
  if (!checked) return new Set();
  return new Set(rows.filter((row) => isSelectable(row, painter)).map(({ cabinetId }) => cabinetId));
}

/** The filter of the table: some devices, or those that share a screen. An empty choice means all. */
export type DeviceFilter = { mode: 'device'; snList: readonly string[] } | { mode: 'screen'; guids: readonly string[] };

interface FilteredGroup {
  id: string;
  deviceList: readonly { sn: string }[];
}

export function getCabinetDeviceSns(
  filter: DeviceFilter,
  devices: readonly { sn: string }[],
  groups: readonly FilteredGroup[],
): string[] {
  const all = devices.map(({ sn }) => sn);
  if (filter.mode === 'device') {
    return filter.snList.length === 0 ? all : all.filter((sn) => filter.snList.includes(sn));
  }
  const [first] = filter.guids;
  const members = groups.find(({ id }) => id === first)?.deviceList ?? [];
  return first === undefined ? all : all.filter((sn) => members.some((member) => member.sn === sn));
}

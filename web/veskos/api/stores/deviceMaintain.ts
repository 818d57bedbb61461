import { produce } from 'immer';
import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../common/isEqual';
import type { DeviceOccupant } from '../../foundation/enums/device';
import type { DeviceOperateResult, DeviceOperateType, LogExportStatus } from '../../foundation/enums/tasks';
import { createAtom } from '../../foundation/stores/atom';
import type { DeviceRecord } from '../../foundation/types/device';
import type { FirmwarePartVersion, SelfCheckInfo } from '../../foundation/types/deviceMaintenance';

/** The progress of a device or of one of its cards, in an upgrade, a factory reset or a log export. */
export interface SubcardUpgradeProgress {
  operateType: DeviceOperateType;
  /** The state of the work. A log export puts its own status here. */
  result: DeviceOperateResult | LogExportStatus;
  /** The progress in per cent. */
  rate: number;
}

/** The progress by serial number for devices, and by `getSubcardProgressKey` for their cards. */
export type ProgressMap = Record<string, SubcardUpgradeProgress>;

/** A row of the device table: a device, or one of its cards. */
export interface MaintainDeviceRow extends Partial<Omit<DeviceRecord, 'subcards'>> {
  /** The key under which the progress of the row is kept. */
  key: string;
  sn: string;
  deviceTypeName: string;
  isSubCard?: boolean;
  slotId?: number;
  deviceOccupyStatus?: DeviceOccupant;
  /** The versions of the device's cards, as it has told them last. */
  subcards?: readonly FirmwarePartVersion[];
}

export interface Inspection {
  isRunning: boolean;
  /** What the self-check has found. Absent while it runs, and when it has failed. */
  result?: SelfCheckInfo;
}

export interface DeviceMaintainState {
  upgradeProgress: Readonly<ProgressMap>;
  /** What devices have found when the operator let them check themselves, by serial number. */
  inspections: Readonly<Record<string, Inspection>>;
  /** The device whose inspection is shown in detail, or empty. */
  inspectSn: string;
  inspectProgress: number;
  inspectSourceData: SelfCheckInfo | undefined;

  /** All rows of the device table, and its filter. */
  dataSource: readonly MaintainDeviceRow[];
  filteredValue: readonly string[];
  /** Fields that are shown in place of those in a device's row, by serial number. */
  maintainDisplayPatch: Readonly<Record<string, Partial<MaintainDeviceRow>>>;
}

export const NO_INSPECTION = { inspectSn: '', inspectProgress: 0, inspectSourceData: undefined };

/**
 * The state of the maintenance page. It outlasts the page, so work that still runs is shown when the operator comes
 * back.
 */
export const useDeviceMaintainStore = createStore<DeviceMaintainState>(() => ({
  upgradeProgress: {},
  ...NO_INSPECTION,
  inspections: {},
  dataSource: [],
  filteredValue: [],
  maintainDisplayPatch: {},
}));

const { getState, setState, getInitialState } = useDeviceMaintainStore;

/** Sets the rows of the device table. Subscribers are called only when a row differs. */
export function setDataSource(rows: readonly MaintainDeviceRow[]): void {
  if (!isEqual(getState().dataSource, rows)) setState({ dataSource: rows });
}

export function setMaintainDisplayPatch(sn: string, patch: Partial<MaintainDeviceRow>): void {
  const patches = getState().maintainDisplayPatch;
  if (sn) setState({ maintainDisplayPatch: { ...patches, [sn]: { ...patches[sn], ...patch } } });
}

/** Puts everything back to its start, except the progress of work that is still running. */
export function resetDeviceMaintain(): void {
  const { upgradeProgress, inspections, inspectSn, inspectProgress, inspectSourceData } = getState();
  const kept = { upgradeProgress, inspections, inspectSn, inspectProgress, inspectSourceData };
  setState({ ...getInitialState(), ...kept }, true);
}

/** The devices whose log export this console has started and that have not finished it. */
export const localLogExportSnListAtom = createAtom<readonly { sn: string; exportId?: number }[]>(
  'local-log-export-sn-list',
  [],
);

/** The key of a card in a `ProgressMap`. No serial number holds an equals sign, so it is never the key of a device. */
export const getSubcardProgressKey = (sn: string, slotId: number | '') => `${sn}=${slotId}`;

/** Changes the progress of devices and cards. Subscribers are called only when something has changed. */
export function changeProgress(change: (draft: ProgressMap) => void): void {
  const before = getState().upgradeProgress;
  const upgradeProgress = produce(before, change);
  if (upgradeProgress !== before) setState({ upgradeProgress });
}

export function setProgress(draft: ProgressMap, key: string, progress: SubcardUpgradeProgress): void {
  draft[key] = Object.assign(draft[key] ?? {}, progress);
}

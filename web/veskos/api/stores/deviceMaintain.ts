import { produce } from 'immer';
import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../common/isEqual';
import type { DeviceOccupant } from '../../foundation/enums/device';
import type { DeviceOperateResult, DeviceOperateType, LogExportStatus } from '../../foundation/enums/tasks';
import { createAtom } from '../../foundation/stores/atom';
import type { DeviceRecord } from '../../foundation/types/device';
import type { FirmwarePartVersion, LogExportProgress, SelfCheckInfo } from '../../foundation/types/deviceMaintenance';
import type { Body } from '../contract/index';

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

export interface LogExportProgressEntry extends LogExportProgress {
  sn: string;
}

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
  deviceLogExportProgressInfo: readonly LogExportProgressEntry[];
  /** The chosen upgrade package, and the model and the devices that it is for. */
  realFilePath: string;
  showFilePath: string;
  modelId: number | undefined;
  selectedList: readonly { sn: string }[];
  /** What devices have found when the operator let them check themselves, by serial number. */
  inspections: Readonly<Record<string, Inspection>>;
  /** The device whose inspection is shown in detail, or empty. */
  inspectSn: string;
  inspectProgress: number;
  inspectSourceData: SelfCheckInfo | undefined;

  /** All rows of the device table, the rows that its filter lets through, and the filter. */
  dataSource: readonly MaintainDeviceRow[];
  currentTableData: readonly MaintainDeviceRow[];
  filteredValue: readonly string[];
  /** Fields that are shown in place of those in a device's row, by serial number. */
  maintainDisplayPatch: Readonly<Record<string, Partial<MaintainDeviceRow>>>;
  refreshTag: boolean;
  deviceInfoWeb?: DeviceRecord;

  logExportParams?: Body<'PUT vexhub/logexport'>;
  defaultExportFileName: string;
  isHaveNoUsb: boolean;
  udiskOpen: boolean;

  uploadData?: File;
  upgradeDeviceList: readonly MaintainDeviceRow[];
  lowVersionList: readonly MaintainDeviceRow[];
  /** Whether the upgrade was started on this console. */
  isHandleUpgrade: boolean;
  hasFetchProgressSns: readonly string[];

  resetOpen: boolean;
  confirmOpen: boolean;
  resetSn: string;
  showPowerCheckMask: boolean;
}

export const NO_PACKAGE = { realFilePath: '', showFilePath: '', modelId: undefined, selectedList: [] };
export const NO_INSPECTION = { inspectSn: '', inspectProgress: 0, inspectSourceData: undefined };

/**
 * The state of the maintenance page. It outlasts the page, so work that still runs is shown when the operator comes
 * back.
 */
export const useDeviceMaintainStore = createStore<DeviceMaintainState>(() => ({
  upgradeProgress: {},
  deviceLogExportProgressInfo: [],
  ...NO_PACKAGE,
  ...NO_INSPECTION,
  inspections: {},
  dataSource: [],
  currentTableData: [],
  filteredValue: [],
  maintainDisplayPatch: {},
  refreshTag: false,
  defaultExportFileName: '',
  isHaveNoUsb: false,
  udiskOpen: false,
  upgradeDeviceList: [],
  lowVersionList: [],
  isHandleUpgrade: false,
  hasFetchProgressSns: [],
  resetOpen: false,
  confirmOpen: false,
  resetSn: '',
  showPowerCheckMask: false,
}));

const { getState, setState, getInitialState } = useDeviceMaintainStore;

/** Sets the rows of the device table. Subscribers are called only when a row differs. */
export function setDataSource(rows: readonly MaintainDeviceRow[]): void {
  if (!isEqual(getState().dataSource, rows)) setState({ dataSource: rows });
}

export const setRefreshTag = () => setState(({ refreshTag }) => ({ refreshTag: !refreshTag }));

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

/** The newest word of a log export that this console has started. Nothing before the first. */
export const deviceLogExportProgressAtom = createAtom<LogExportProgressEntry | undefined>(
  'device-log-export-progress',
  undefined,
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

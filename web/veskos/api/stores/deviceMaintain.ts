import { produce } from 'immer';
import { createStore } from 'zustand/vanilla';
import type { DeviceOperateResult, DeviceOperateType, LogExportStatus } from '../../foundation/enums/tasks';
import { createAtom } from '../../foundation/stores/atom';
import type { LogExportProgress, SelfCheckInfo } from '../../foundation/types/deviceMaintenance';

export interface SubcardUpgradeProgress {
  operateType: DeviceOperateType;
  /** A log export puts its own status here. */
  result: DeviceOperateResult | LogExportStatus;
  /** In per cent. */
  rate: number;
}

/** By the serial number of a device, or by `getSubcardProgressKey`. */
export type ProgressMap = Record<string, SubcardUpgradeProgress>;

export interface LogExportProgressEntry extends LogExportProgress {
  sn: string;
}

export interface DeviceMaintainState {
  upgradeProgress: Readonly<ProgressMap>;
  deviceLogExportProgressInfo: readonly LogExportProgressEntry[];
  /** The chosen package, and the model and the devices that it is for. */
  realFilePath: string;
  showFilePath: string;
  modelId: number | undefined;
  selectedList: readonly { sn: string }[];
  /** The device under inspection, or empty. */
  inspectSn: string;
  inspectProgress: number;
  inspectSourceData: SelfCheckInfo | undefined;
}

export const NO_PACKAGE = { realFilePath: '', showFilePath: '', modelId: undefined, selectedList: [] };
export const NO_INSPECTION = { inspectSn: '', inspectProgress: 0, inspectSourceData: undefined };

/** It outlasts the maintenance page, so work that still runs is shown when the operator comes back. */
export const useDeviceMaintainStore = createStore<DeviceMaintainState>(() => ({
  upgradeProgress: {},
  deviceLogExportProgressInfo: [],
  ...NO_PACKAGE,
  ...NO_INSPECTION,
}));

/** The devices whose log export this console has started and that have not finished it. */
export const localLogExportSnListAtom = createAtom<readonly { sn: string }[]>('local-log-export-sn-list', []);

/** No serial number holds an equals sign, so the key of a card is never that of a device. */
export const getSubcardProgressKey = (sn: string, slotId: number | '') => `${sn}=${slotId}`;

/** Subscribers hear of it only when something has changed. */
export function changeProgress(change: (draft: ProgressMap) => void): void {
  const before = useDeviceMaintainStore.getState().upgradeProgress;
  const upgradeProgress = produce(before, change);
  if (upgradeProgress !== before) useDeviceMaintainStore.setState({ upgradeProgress });
}

export function setProgress(draft: ProgressMap, key: string, progress: SubcardUpgradeProgress): void {
  draft[key] = Object.assign(draft[key] ?? {}, progress);
}

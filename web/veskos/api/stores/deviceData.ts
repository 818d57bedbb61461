import { create } from 'zustand';
import type { WholeLogExportStatus } from '../../foundation/enums/tasks';
import type { DeviceRecord } from '../../foundation/types/device';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { ProjectImportProgress } from '../../foundation/types/deviceMaintenance';

export interface DeviceDataState {
  /** The device that the operator has entered. */
  selectDeviceKey: string | undefined;
  /** The record of that device. It follows the device's `baseInfo` section. */
  deviceDataModel: DeviceRecord | undefined;
  /** The devices into which another program is importing a project, or has done so. */
  deviceProjectImportProgressInfo: readonly OnDevice<ProjectImportProgress>[];
  /** How the last log export that this console has started has ended, until the operator was told. */
  deviceLogExportTotalProgressData?: { status: WholeLogExportStatus; reason?: string };
}

/** The device whose pages the operator has open. */
export const useDeviceDataStore = create<DeviceDataState>(() => ({
  selectDeviceKey: undefined,
  deviceDataModel: undefined,
  deviceProjectImportProgressInfo: [],
}));

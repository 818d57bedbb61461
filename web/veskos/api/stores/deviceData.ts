import { create } from 'zustand';
import type { DeviceRecord } from '../../foundation/types/device';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { ProjectImportProgress } from '../../foundation/types/deviceMaintenance';

export interface DeviceDataState {
  /** The device that the operator has entered. */
  selectDeviceKey: string | undefined;
  /** Its record, which follows its `baseInfo`. */
  deviceDataModel: DeviceRecord | undefined;
  /** Another program imports a project into these devices, or has done so. */
  deviceProjectImportProgressInfo: readonly OnDevice<ProjectImportProgress>[];
}

/** The device on display. */
export const useDeviceDataStore = create<DeviceDataState>(() => ({
  selectDeviceKey: undefined,
  deviceDataModel: undefined,
  deviceProjectImportProgressInfo: [],
}));

import { create } from 'zustand';
import type { DeviceRecord } from '../../foundation/types/device';

export interface DeviceListState {
  /**
   * Every device that the service knows. This list and the next two follow the devices' `baseInfo` sections, so change
   * those instead.
   */
  allDeviceList: readonly DeviceRecord[];
  /** The devices of the open project, in its order. */
  deviceList: readonly DeviceRecord[];
  virtualDeviceList: readonly DeviceRecord[];
  /** Whether the service has answered once. From then on an empty list means that there is no device. */
  deviceInitFinished: boolean;
  /** The devices that this console occupies, or has asked to occupy. */
  occupySnList: readonly string[];
  /** Whether the last request to occupy a device has ended. */
  lockFinish: boolean;
  /** The devices whose cabinets have settings that are not saved yet. Such settings are lost at power-off. */
  needHardenSns: ReadonlySet<string>;
  setLockFinish(isFinished: boolean): void;
  /** The devices that are selected in the list of devices. Those of the chosen screen are, once it was worked at. */
  selectedDeviceSN: readonly string[];
  setSelectedDeviceSN(snList: readonly string[]): void;
  setNeedHardenSns(snSet: ReadonlySet<string>): void;
}

export const useDeviceListStore = create<DeviceListState>((set, get) => ({
  allDeviceList: [],
  deviceList: [],
  virtualDeviceList: [],
  deviceInitFinished: false,
  occupySnList: [],
  lockFinish: false,
  needHardenSns: new Set(),
  setLockFinish: (lockFinish) => set({ lockFinish }),
  selectedDeviceSN: [],
  setSelectedDeviceSN(selectedDeviceSN) {
    if (selectedDeviceSN.join() !== get().selectedDeviceSN.join()) set({ selectedDeviceSN });
  },
  setNeedHardenSns: (needHardenSns) => set({ needHardenSns }),
}));

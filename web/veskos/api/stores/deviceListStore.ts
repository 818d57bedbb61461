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
  /** Whether no request to occupy a device is under way any more. */
  lockFinish: boolean;
  selectedDeviceSN: readonly string[];
  /** The devices whose cabinets have settings that are not saved yet. Such settings are lost at power-off. */
  needHardenSns: ReadonlySet<string>;
  /** A number that the device pages keep for as long as the page lives. */
  deliveryMode: number;
  /** True until a page says that it has been visited. */
  isFirstVisit: boolean;
  /** The devices whose tip the operator has closed. It does not come again. */
  closed260TipSns: ReadonlySet<string>;
  setDeliveryMode(deliveryMode: number): void;
  setIsFirstVisit(isFirstVisit: boolean): void;
  setClosed260TipSns(snSet: ReadonlySet<string>): void;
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
  selectedDeviceSN: [],
  needHardenSns: new Set(),
  deliveryMode: 0,
  isFirstVisit: true,
  closed260TipSns: new Set(),
  setDeliveryMode: (deliveryMode) => set({ deliveryMode }),
  setIsFirstVisit: (isFirstVisit) => set({ isFirstVisit }),
  setClosed260TipSns: (closed260TipSns) => set({ closed260TipSns }),
  setSelectedDeviceSN(selectedDeviceSN) {
    if (selectedDeviceSN.join('\n') !== get().selectedDeviceSN.join('\n')) set({ selectedDeviceSN });
  },
  setNeedHardenSns: (needHardenSns) => set({ needHardenSns }),
}));

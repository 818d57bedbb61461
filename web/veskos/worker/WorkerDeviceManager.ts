import { createDescriptionReader } from '../device/utils/xml/readers';
import { DeviceManagerBase, DeviceStoreKey } from '../foundation/stores/deviceStores';
import type { DeviceSectionsMessage } from './modelTypes';

/** The command worker's copy of the devices' sections. */
export class WorkerDeviceManager extends DeviceManagerBase {
  /** Adds a device. One that is already known keeps its data. */
  registerDeviceStore(sn: string): void {
    this.registerDevice(sn);
  }

  /** Stores the sections of a message. All other sections and devices stay as they are. */
  takeSections({ xml = [], ...plainSections }: DeviceSectionsMessage): void {
    for (const { sn, data } of xml) {
      const reader = data?.data && createDescriptionReader(sn, data.data);
      this.registerDeviceStore(sn);
      this.updateDeviceStoreByKey(sn, DeviceStoreKey.xml, reader);
    }
    for (const [key, entries] of Object.entries(plainSections)) {
      for (const { sn } of entries) this.registerDeviceStore(sn);
      this.updateDeviceStoreByKeys(key as DeviceStoreKey, entries);
    }
  }
}

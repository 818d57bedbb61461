import { loadDeviceXmlRecords } from '../../device/utils/xml/cache';
import { createDescriptionReader } from '../../device/utils/xml/readers';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { DeviceManagerBase } from '../../foundation/stores/deviceStores';

/** A window that loads no device has the stores all the same, for what it is told of the devices. */
function getDeviceManager() {
  const instances = GlobalInstances.getInstance();
  const manager = instances.findDeviceManager() ?? new DeviceManagerBase();
  instances.setDeviceManager(manager);
  return manager;
}

/** Reads the stored feature descriptions of these devices, by which the rules about devices work here too. */
export async function adoptDescriptions(snList: readonly string[]): Promise<void> {
  const manager = getDeviceManager();
  for (const { sn, data } of await loadDeviceXmlRecords(snList)) {
    manager.registerDevice(sn);
    manager.updateDeviceStoreByKey(sn, DeviceStoreKey.xml, createDescriptionReader(sn, data));
  }
}

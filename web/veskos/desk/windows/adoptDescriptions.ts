import { loadDeviceXmlRecords } from '../../device/utils/xml/cache';
import { DeviceXmlConsumeReader } from '../../device/utils/xml/readers';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { DeviceManagerBase } from '../../foundation/stores/deviceStores';

/**
 * Gives the device manager of a window that loads no device. Its stores take what the window is told of the devices.
 */
function getDeviceManager() {
  const instances = GlobalInstances.getInstance();
  const manager = instances.findDeviceManager() ?? new DeviceManagerBase();
  instances.setDeviceManager(manager);
  return manager;
}

/** Reads the stored feature descriptions of these devices, so that the rules about devices work in this window too. */
export async function adoptDescriptions(snList: readonly string[]): Promise<void> {
  const manager = getDeviceManager();
  for (const { sn, data } of await loadDeviceXmlRecords(snList)) {
    manager.registerDevice(sn);
    manager.updateDeviceStoreByKey(sn, DeviceStoreKey.xml, new DeviceXmlConsumeReader(data, sn));
  }
}

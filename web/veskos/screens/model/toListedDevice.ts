/*
 * Gathers the list entry of one device from its occupancy, its description and its maintenance
 * progress, as they are at the time of the call.
 */
import { useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { deviceManager } from '../../device/core/DeviceManager';
import type { ListedDevice } from '../../device/screenRules/screenList';
import { DeviceOccupant } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';

export function toListedDevice(data: DeviceRecord): ListedDevice {
  const { sn } = data;
  const occupant = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.deviceOccupyStatus)?.status;
  const isHeld = occupant === DeviceOccupant.XServer;
  return { sn, data, description: readDeviceXml(sn), isHeld, progress: readProgress(sn) };
}

export function readProgress(sn: string): number {
  const { upgradeProgress, inspectSn, inspectProgress } = useDeviceMaintainStore.getState();
  // A missing or zero upgrade rate gives way to the inspection, which covers one device at a time.
  // A rate of 40 wins over an inspection at 70. With a rate of 0 the result is 70, or 0 if another
  // device is inspected.
  return upgradeProgress[sn]?.rate || (inspectSn === sn ? inspectProgress : 0);
}

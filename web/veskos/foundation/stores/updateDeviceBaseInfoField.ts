import type { DeviceRecord } from '../types/device';
import { DeviceStoreKey } from './deviceStoreKey';
import { currentDeviceManager, readDeviceBaseInfo } from './readDeviceSections';

/** Changes one field of a device's own record. Does nothing for a device that is not known. */
export function updateDeviceBaseInfoField<Field extends keyof DeviceRecord>(
  sn: string,
  field: Field,
  value: DeviceRecord[Field],
): void {
  const baseInfo = readDeviceBaseInfo(sn);
  if (baseInfo)
    currentDeviceManager()?.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { ...baseInfo, [field]: value });
}

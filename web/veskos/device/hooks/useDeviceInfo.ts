import { useMemo } from 'react';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/**
 * Gives the newest record of a device, always with a name. The given record is used when the page does not know the
 * device.
 */
export function useDeviceInfo({ deviceInfo }: { deviceInfo: DeviceRecord }): DeviceRecord {
  const record = useDeviceSection(deviceInfo.sn, DeviceStoreKey.baseInfo) ?? deviceInfo;
  const defaultName = useFormatMessage()({ id: 'device-default-name-system' });
  return useMemo(() => (record.deviceName ? record : { ...record, deviceName: defaultName }), [record, defaultName]);
}

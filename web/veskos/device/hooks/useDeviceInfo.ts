import { useMemo } from 'react';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The device as it is now, and never without a name. The given record stands in for one that is not registered. */
export function useDeviceInfo({ deviceInfo }: { deviceInfo: DeviceRecord }): DeviceRecord {
  const record = useDeviceSection(deviceInfo.sn, DeviceStoreKey.baseInfo) ?? deviceInfo;
  const defaultName = useFormatMessage()({ id: 'device-default-name-system' });
  return useMemo(() => (record.deviceName ? record : { ...record, deviceName: defaultName }), [record, defaultName]);
}

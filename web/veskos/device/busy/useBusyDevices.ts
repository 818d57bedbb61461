import { useMemo } from 'react';
import type { DeviceBusinessState } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getDeviceStateTip } from '../capabilities/deviceState';
import { isForbidden } from '../capabilities/obstacles';
import { useDeviceStoresByKey } from '../hooks/useDeviceStoresByKey';

export interface BusyDevice {
  deviceName: string;
  deviceSn: string;
  deviceStatus: DeviceBusinessState;
  /** The text that says what the device is doing. */
  tips: MessageId;
}

/** Gives those of the devices that cannot be changed now because of their work. */
export function useBusyDevices({ snList }: { snList: readonly string[] }): readonly BusyDevice[] {
  const [entries] = useDeviceStoresByKey(snList, DeviceStoreKey.baseInfo);
  return useMemo(
    () =>
      entries.flatMap(({ data }) => {
        if (!data || !isForbidden('setting', { ...data, online: undefined })) return [];
        const { deviceName, sn: deviceSn, status: deviceStatus } = data;
        return { deviceName, deviceSn, deviceStatus, tips: getDeviceStateTip(deviceStatus) ?? 'loading' };
      }),
    [entries],
  );
}

import { useEffect, useState } from 'react';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useDeviceContext } from './DeviceProvider';

/**
 * Gives the device that is tested: the first one until the operator chooses another. One that has gone stays chosen, even
 * if another takes its address, as the next test would else run unnoticed on a device that may be on air.
 */
export function useTestedSn(devices: readonly Pick<DeviceRecord, 'sn' | 'ip'>[], firstSn: string): string {
  const { selectedDeviceIp, setSelectedDeviceIp } = useDeviceContext();
  const [sn, setSn] = useState(firstSn);
  useEffect(() => {
    if (!selectedDeviceIp) return;
    setSn((old) => devices.find(({ ip }) => ip === selectedDeviceIp)?.sn ?? old);
    setSelectedDeviceIp('');
  }, [selectedDeviceIp]);
  return sn;
}

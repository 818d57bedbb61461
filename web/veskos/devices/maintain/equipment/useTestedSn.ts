import { useRef } from 'react';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useDeviceContext } from './DeviceProvider';

/**
 * Gives the device that is tested: the first one until the operator chooses another. One that has gone stays chosen, as
 * the next test would else run unnoticed on a device that may be on air.
 */
export function useTestedSn(devices: readonly Pick<DeviceRecord, 'sn' | 'ip'>[], firstSn: string): string {
  const { selectedDeviceIp } = useDeviceContext();
  const chosen = useRef(firstSn);
  chosen.current = devices.find(({ ip }) => ip === selectedDeviceIp)?.sn ?? chosen.current;
  return chosen.current;
}

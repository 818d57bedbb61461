import { useMemo } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { isLinked } from './inputGroups';
import { takeOriginSignal } from './originSignal';

/**
 * Gives a connector with its signal. The device that receives a shared input does not hear of changes there, so its
 * signal is followed at the device into which it is plugged.
 */
export function useOriginSignal(record: InterfaceRecord | undefined): InterfaceRecord | undefined {
  const origin = record && isLinked(record) ? record.linkInfo.sourceInfo : undefined;
  // That device may be found later than this one.
  const ownerSn = useDeviceListStore(
    () => origin && deviceManager.getDeviceStoreByKeyOfMAC(origin.identify, DeviceStoreKey.baseInfo)?.sn,
  );
  const atOrigin = useDeviceSection(ownerSn, DeviceStoreKey.interfaceList);
  return useMemo(() => record && takeOriginSignal(record, () => atOrigin), [record, atOrigin]);
}

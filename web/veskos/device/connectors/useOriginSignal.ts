import { useMemo } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { isLinked } from './inputGroups';
import { takeOriginSignal } from './originSignal';

/** Gives the device into which a shared input is plugged. It may be found later than the one that receives the input. */
export function useOriginSn(record: InterfaceRecord | undefined): string | undefined {
  const origin = record && isLinked(record) ? record.linkInfo.sourceInfo : undefined;
  return useDeviceListStore(
    () => origin && deviceManager.getDeviceStoreByKeyOfMAC(origin.identify, DeviceStoreKey.baseInfo)?.sn,
  );
}

/**
 * Gives a connector with its signal. The device that receives a shared input does not hear of changes there, so its
 * signal is followed at the device into which it is plugged.
 */
export function useOriginSignal(record: InterfaceRecord | undefined): InterfaceRecord | undefined {
  const atOrigin = useDeviceSection(useOriginSn(record), DeviceStoreKey.interfaceList);
  return useMemo(() => record && takeOriginSignal(record, () => atOrigin), [record, atOrigin]);
}

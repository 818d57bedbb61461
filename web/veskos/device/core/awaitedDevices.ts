import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceDataLoadList } from '../../foundation/stores/readDeviceSections';
import { deviceManager } from './DeviceManager';
import { findLoader } from './sectionLoaders';

/**
 * Lists the devices of the project that are still to give one of these sections for the first time. One that is offline or
 * has failed is not waited for, as that may last.
 */
export function listAwaitedDevices(keys: readonly DeviceStoreKey[]): string[] {
  const { readiness } = useProjectDeviceStore.getState();
  return useDeviceListStore.getState().deviceList.flatMap((device) => {
    const { sn } = device;
    const loaded = readDeviceDataLoadList(sn);
    const isAwaited = (key: DeviceStoreKey) => !loaded.includes(key) && findLoader(key)?.isOffered?.(device) !== false;
    if (!keys.some(isAwaited)) return [];
    const stage = readiness[sn]?.stage;
    return stage === 'failed' || stage === 'needsLogin' || !deviceManager.canLoad(sn) ? [] : sn;
  });
}

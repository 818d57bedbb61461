import { useCallback, useSyncExternalStore } from 'react';
import type { DeviceStoreKey } from './deviceStoreKey';
import { currentDeviceManager } from './readDeviceSections';

/**
 * One section of one device; the view is drawn again for that section only. The page's device manager has to be
 * registered before the first view is drawn.
 */
export function useDeviceSection<Key extends DeviceStoreKey>(sn: string | undefined, key: Key) {
  const manager = currentDeviceManager();
  const watch = useCallback(
    (onChange: () => void) => (manager && sn ? manager.watchDevice(sn, onChange) : () => {}),
    [manager, sn],
  );
  return useSyncExternalStore(watch, () => (sn ? manager?.getDeviceStoreByKey(sn, key) : undefined));
}

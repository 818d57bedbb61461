import { useCallback, useSyncExternalStore } from 'react';
import type { SectionValue } from './deviceSections';
import type { DeviceStoreKey } from './deviceStoreKey';
import { currentDeviceManager } from './readDeviceSections';

/**
 * Gives one value from a device's section, and draws the view again only when that value changes. `select` has to give
 * a plain value or a stored object, never a new object.
 */
export function useDeviceValue<Key extends DeviceStoreKey, Value>(
  sn: string | undefined,
  key: Key,
  select: (section: SectionValue<Key> | undefined) => Value,
): Value {
  const manager = currentDeviceManager();
  const watch = useCallback(
    (onChange: () => void) => (manager && sn ? manager.watchDevice(sn, onChange) : () => {}),
    [manager, sn],
  );
  const read = () => (sn ? manager?.getDeviceStoreByKey(sn, key) : undefined) as SectionValue<Key> | undefined;
  return useSyncExternalStore(watch, () => select(read()));
}

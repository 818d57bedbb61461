import type { DeviceStoreKey } from './deviceStoreKey';
import { useDeviceValue } from './useDeviceValue';

/**
 * One section of one device; the view is drawn again for that section only. The page's device manager has to be
 * registered before the first view is drawn.
 */
export const useDeviceSection = <Key extends DeviceStoreKey>(sn: string | undefined, key: Key) =>
  useDeviceValue(sn, key, (section) => section);

import type { DeviceStoreKey } from './deviceStoreKey';
import { useDeviceValue } from './useDeviceValue';

/**
 * Gives one section of one device, and draws the view again only for that section. The page's device manager has to be
 * registered before the first view is drawn.
 */
export const useDeviceSection = <Key extends DeviceStoreKey>(sn: string | undefined, key: Key) =>
  useDeviceValue(sn, key, (section) => section);

import { useCallback, useSyncExternalStore } from 'react';
import { findDeviceObstacle, watchDevices } from './deviceRules';

/**
 * Gives what keeps the operator from changing anything on a device now. The view is drawn again when that comes or goes,
 * also with the connection to the service.
 */
export function useDeviceObstacle(sn: string) {
  const watch = useCallback((onChange: () => void) => watchDevices([{ sn }], onChange), [sn]);
  return useSyncExternalStore(watch, () => findDeviceObstacle(sn));
}

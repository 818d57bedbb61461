import { useCallback, useSyncExternalStore } from 'react';
import type { Work } from '../capabilities/obstacles';
import { findDeviceObstacle, watchDevices } from './deviceRules';

/**
 * Gives what keeps the operator from changing anything on a device now. The view is drawn again when that comes or goes,
 * also with the connection to the service.
 */
export function useDeviceObstacle(sn: string, work: Work = 'setting') {
  const watch = useCallback((onChange: () => void) => watchDevices([{ sn }], onChange), [sn]);
  return useSyncExternalStore(watch, () => findDeviceObstacle(work, sn));
}

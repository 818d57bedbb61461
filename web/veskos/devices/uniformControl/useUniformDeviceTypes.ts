/*
 * Recomputes the device types when the descriptions or the models change. The function in the memo
 * is given neither of them, so the dependencies alone decide when it runs again.
 */
import { useMemo } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { listUniformDeviceTypes } from '../../device/core/uniformControl';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useProjectSnList } from '../home/list/useProjectSnList';

/** Gives what the descriptions of the project's models say about uniform control. */
export function useUniformDeviceTypes() {
  const [descriptions] = useDeviceStoresByKey(useProjectSnList(), DeviceStoreKey.xml);
  // Joined into a string, the models compare by value, so a new list with the same models in the
  // same order does not recompute anything.
  const models = useDeviceListStore(({ deviceList }) => deviceList.map(({ modelId }) => modelId).join());
  return useMemo(listUniformDeviceTypes, [descriptions, models]);
}

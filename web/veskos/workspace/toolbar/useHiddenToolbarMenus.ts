import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getHiddenToolbarMenus } from './hiddenMenus';

/** Gives what the device of a screen does not offer, and follows that device. */
export function useHiddenToolbarMenus(screen: Pick<ScreenRecord, 'sn' | 'type' | 'deviceList'> | undefined) {
  const description = useDeviceSection(screen?.sn, DeviceStoreKey.xml);
  const modelId = useDeviceValue(screen?.sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  return getHiddenToolbarMenus({ modelId, workMode: screen?.deviceList[0]?.workMode, description }, screen?.type);
}

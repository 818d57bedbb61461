import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getCurrentProjectId, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

/**
 * Whether a device belongs to the open project. The page loads and keeps the data of these devices only. Of all others
 * it knows just the base information.
 */
export function isDeviceAcceptedForLoading(sn: string | undefined): boolean {
  const identify = getCurrentProjectId();
  return Boolean(sn && identify && readDeviceBaseInfo(sn)?.projectInfo?.identify === identify);
}

/** Whether a device is a virtual one, which runs on this computer, whatever address it shows. */
export const isVirtualDevice = (sn: string | undefined) =>
  useDeviceListStore.getState().virtualDeviceList.some((device) => device.sn === sn);

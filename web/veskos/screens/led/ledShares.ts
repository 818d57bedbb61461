import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';

/** Whether any of these screens has cabinets that its device still has. A place can outlast its cabinet. */
export const hasScreenCabinets = (shares: readonly Pick<LedScreenShare, 'sn' | 'canvasInfoList'>[]) =>
  shares.some(({ sn, canvasInfoList }) => {
    const cabinets = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.cabinetList) ?? [];
    const known = new Set('bcpList' in cabinets ? [] : cabinets.map(({ cabinetID }) => cabinetID));
    return canvasInfoList.some(({ topologyList }) => topologyList.some(({ cabinetID }) => known.has(cabinetID)));
  });

import { tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { DeviceOccupant } from '../../foundation/enums/device';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { deviceManager } from '../core/DeviceManager';

/**
 * Tells that a device is on display but not kept for this console, so that others may change it as well. The answer of one
 * that the operator has left by then concerns nobody.
 */
export function tellOccupationRefusal(sn: string, failure: Failure): void {
  if (useDeviceDataStore.getState().selectDeviceKey !== sn) return;
  const isHeld =
    deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.deviceOccupyStatus)?.status === DeviceOccupant.XServer;
  tellRefusal(sn, failure, isHeld ? formatMessage({ id: 'device-badge-occupied' }) : undefined);
}

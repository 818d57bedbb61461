import { tellRefusal } from '../../../api/changes/tellRefusal';
import { deviceManager } from '../../../device/core/DeviceManager';
import { enterDevice } from '../../../device/project/deviceActions';
import { DeviceOccupant } from '../../../foundation/enums/device';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';

/** The device is on display even when it refuses to be occupied, so the operator must hear of that. */
export async function showDevice(sn: string): Promise<void> {
  const failure = await enterDevice(sn);
  if (!failure) return;
  const isHeld =
    deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.deviceOccupyStatus)?.status === DeviceOccupant.XServer;
  tellRefusal(sn, failure, isHeld ? formatMessage({ id: 'device-badge-occupied' }) : undefined);
}

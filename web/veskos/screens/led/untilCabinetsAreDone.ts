import { readAfterBase } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

/** Within this time after its answer, a device tells that it is at work. If it does not, it had nothing to do. */
const START_MS = 1500;

/**
 * Waits for a device that has accepted work on its cabinets, and then reads them again. Gives false when the device has
 * left meanwhile, so that nobody knows the outcome.
 */
export async function untilCabinetsAreDone(sn: string): Promise<boolean> {
  const isAtWork = () => readDeviceBaseInfo(sn)?.status !== DeviceBusinessState.businessFree;
  const isGone = () => readDeviceBaseInfo(sn)?.online !== DeviceOnlineState.online;
  await until(sn, () => isAtWork() || isGone(), START_MS);
  await until(sn, () => !isAtWork() || isGone());
  if (isGone()) return false;
  const isRead = await readAfterBase(sn, DeviceStoreKey.cabinetList);
  // What has ended may be an earlier request that got no answer, while its repetition is still at work.
  return isRead && isAtWork() ? untilCabinetsAreDone(sn) : isRead;
}

function until(sn: string, isTrue: () => boolean, timeoutMs?: number): Promise<void> {
  return new Promise((resolve) => {
    if (isTrue()) return resolve();
    const finish = () => {
      stop();
      clearTimeout(timer);
      resolve();
    };
    const stop = deviceManager.watchSection(DeviceStoreKey.baseInfo, (changed) => {
      if (changed === sn && isTrue()) finish();
    });
    const timer = timeoutMs === undefined ? undefined : setTimeout(finish, timeoutMs);
  });
}

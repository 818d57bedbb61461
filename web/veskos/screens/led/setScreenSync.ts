import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { putScreenGenlock } from '../../api/endpoints/screenOutput';
import { deviceManager } from '../../device/core/DeviceManager';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { Genlock } from '../../foundation/types/deviceSettings';
import type { SyncPhase } from './syncPhase';
import { confirmSyncRate } from './syncRate';

/** Gives a device's genlock with another source and phase. Each device that follows an input has one of its own. */
function withPhase(genlock: Genlock, phase: SyncPhase): Genlock {
  const { syncLockType } = phase;
  return { ...genlock, phase, type: syncLockType === GenlockSourceKind.interface ? genlock.type : syncLockType };
}

/** Sets on all devices of an LED screen what it keeps step with, and its phase. Gives true when all have taken that. */
export async function setScreenSync(snList: readonly string[], phase: SyncPhase): Promise<boolean> {
  const wishes = snList.flatMap((sn) => {
    const info = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.genlockInfo);
    return info ? { sn, genlock: withPhase(info.genlock, phase) } : [];
  });
  if (wishes.length < snList.length || !(await confirmSyncRate(wishes))) return false;
  const replies = await Promise.all(
    wishes.map(async ({ sn, genlock }) => {
      const reply = await putScreenGenlock({ genlock }, { sn });
      if (!isSuccess(reply)) tellRefusal(sn, reply);
      return isSuccess(reply);
    }),
  );
  return !replies.includes(false);
}

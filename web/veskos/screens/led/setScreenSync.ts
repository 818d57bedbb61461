import { toast } from '../../../kit/toast/toast';
import { changeOrTell } from '../../api/changes/changeOrTell';
import { putScreenGenlock } from '../../api/endpoints/screenOutput';
import { lasting } from '../../api/stores/terms';
import { isForbidden } from '../../device/capabilities/obstacles';
import { deviceManager } from '../../device/core/DeviceManager';
import { drawAnswered } from '../../device/reports/reportBus';
import { readMissed } from '../../device/reread/rereadSection';
import { findDeviceObstacle, tellLeftOut, tellWait } from '../../device/settings/deviceRules';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { Genlock } from '../../foundation/types/deviceSettings';
import type { SyncPhase } from './syncPhase';
import { confirmSyncRate } from './syncRate';

/** Gives a device's genlock with another source and phase. Each device that follows an input has one of its own. */
function withPhase(genlock: Genlock, phase: SyncPhase): Genlock {
  const { syncLockType } = phase;
  return { ...genlock, phase, type: syncLockType === GenlockSourceKind.interface ? genlock.type : syncLockType };
}

const readGenlock = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.genlockInfo)?.genlock;

const canTake = (sn: string) => !isForbidden('setting', readDeviceBaseInfo(sn) ?? {});

/**
 * Says why the devices of an LED screen cannot be set now. One whose genlock is still to be read would lose the rest of it.
 * One without genlock, or that is away, is none of the matter.
 */
export function findSyncObstacle(snList: readonly string[]): MessageId | undefined {
  const isUnread = (sn: string) => !readGenlock(sn) && readDeviceXml(sn)?.supports('Features.Genlock') !== false;
  const own = snList.filter(canTake).some(isUnread) ? 'led-sync-not-loaded' : undefined;
  return findDeviceObstacle('setting', ...snList) ?? own;
}

/** Sets on all devices of an LED screen what it keeps step with, and its phase. Gives true when all have taken that. */
export async function setScreenSync(snList: readonly string[], phase: SyncPhase): Promise<boolean> {
  const wishes = snList.filter(canTake).flatMap((sn) => {
    const genlock = readGenlock(sn);
    return genlock ? { sn, genlock: withPhase(genlock, phase) } : [];
  });
  const obstacle = findSyncObstacle(snList);
  if (obstacle) toast.warning(formatMessage({ id: obstacle }));
  if (obstacle || !(await confirmSyncRate(wishes))) return false;
  const replies = await Promise.all(
    wishes.map(async ({ sn, genlock }) => {
      const isSame = lasting(sn);
      const isKnown = await readMissed(sn, DeviceStoreKey.genlockInfo);
      if (!isSame()) return false;
      if (isKnown === false) {
        tellWait([{ sn }], true);
        return false;
      }
      // Another console may change the rest of the genlock at any time, and each request carries all of it.
      const build = () => withPhase(readGenlock(sn) ?? genlock, phase);
      let seq = 0;
      const isDone = await changeOrTell(sn, () => {
        seq = tagSequence.next();
        return putScreenGenlock({ genlock: build() }, { sn, seq });
      });
      const draw = () =>
        deviceManager.changeDeviceSection(sn, DeviceStoreKey.genlockInfo, (old) => old && { ...old, genlock: build() });
      // The report may get lost, and the next change sends the whole genlock.
      if (isDone) drawAnswered(seq, draw);
      return isDone;
    }),
  );
  tellLeftOut(snList.map((sn) => ({ sn })));
  return !replies.includes(false);
}

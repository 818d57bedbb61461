import { repeatChange } from '../../api/changes/repeatChange';
import type { Failure } from '../../api/client/serviceReply';
import { postNodeLock } from '../../api/endpoints/nodeSettings';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCachedDeviceToken } from '../core/accessToken';
import { deviceManager } from '../core/DeviceManager';

/**
 * The last request to occupy or release each device. The next request waits for it, so that a release never overtakes
 * the occupation before it. @owner request
 */
const lastRequests = new Map<string, Promise<unknown>>();

/**
 * Makes the listed devices the ones that this console occupies, which keeps other controllers from using them. Devices
 * that are no longer listed are released. Devices that were listed before are occupied again only with `force`. The
 * result is the first refusal, if there is one.
 */
export async function setOccupySnList(snList: readonly string[], force = false): Promise<Failure | undefined> {
  const { occupySnList: before } = useDeviceListStore.getState();
  useDeviceListStore.setState({ occupySnList: snList });
  for (const sn of before) if (!snList.includes(sn)) void sendLock(sn, OnOff.off);

  const wanted = snList.filter((sn) => force || !before.includes(sn));
  const failures = await Promise.all(wanted.map(occupy));
  return failures.find(Boolean);
}

async function occupy(sn: string): Promise<Failure | undefined> {
  const { setLockFinish } = useDeviceListStore.getState();
  setLockFinish(false);
  const failure = await sendLock(sn, OnOff.on);
  setLockFinish(true);
  return failure;
}

function sendLock(sn: string, lock: OnOff): Promise<Failure | undefined> {
  const request = Promise.resolve(lastRequests.get(sn)).then(async () => {
    if (!getCachedDeviceToken(sn)) return undefined;
    const send = () => postNodeLock({ lock, clientId: SOURCE_ID }, { sn });
    // Also a device that has left is released, for others to use, however late and whatever project is open by then.
    const isStillMeant = () => useDeviceListStore.getState().occupySnList.includes(sn) === (lock === OnOff.on);
    const failure = await repeatChange(send, { isStillMeant, untilTaken: lock === OnOff.off });
    if (!failure) return undefined;
    // The message about the refusal names who occupies the device, so that is read first.
    await deviceManager.reloadSections(sn, [DeviceStoreKey.deviceOccupyStatus]);
    return failure;
  });
  lastRequests.set(sn, request);
  return request;
}

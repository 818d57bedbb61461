import { changeOrTell } from '../../api/changes/changeOrTell';
import { confirmChange } from '../../api/changes/confirmChange';
import { type ChangeReply, cancelledReply, type Failure, failedReply } from '../../api/client/serviceReply';
import { lastingDevice, lastingOn } from '../../api/stores/terms';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readAgain } from '../reports/readReport';
import { readMissed } from '../reread/rereadSection';
import { deviceManager } from './DeviceManager';

/**
 * Sends a change that devices report, and gives nothing once it was made. This waits until the page shows the change in
 * this section of each device, as `isDone` says, and reads those that report nothing in time. The next change often
 * carries the neighbours of this one, and would write back what the page shows of them. Once a device has ended, the
 * change counts as cancelled, so that an action of several changes stops there.
 */
export async function confirmOnDevices(
  snList: readonly string[],
  key: DeviceStoreKey,
  request: Promise<ChangeReply>,
  isDone: (sn: string) => boolean,
): Promise<Failure | undefined> {
  const isSame = lastingOn(snList);
  const failure = await confirmChange(
    request,
    () => readLagging(snList, key, isDone),
    () => snList.every(isDone),
  );
  if (!failure) await readLagging(snList, key, isDone);
  if (!isSame()) return cancelledReply();
  // The refusal may be due to an outdated page.
  if (failure && failure.code !== ReplyCode.failure) for (const sn of snList) readAgain(sn, key);
  return failure;
}

/** Like `changeOrTell`, but reads first what the page may lack, and waits until the page shows the change. */
export async function changeUntilShown(
  sn: string,
  key: DeviceStoreKey,
  send: (device: ReturnType<typeof lastingDevice>) => Promise<ChangeReply>,
  isDone: () => boolean,
): Promise<boolean> {
  const device = lastingDevice(sn);
  const readAndSend = async () => ((await readMissed(sn, key)) === false ? failedReply() : send(device));
  const isMade = await changeOrTell(sn, readAndSend);
  if (isMade) await readLagging([sn], key, isDone);
  return isMade && device.isStillMeant();
}

/** Reads this section of the devices that do not show a change in time. Gives a failure when one does not answer. */
export async function readLagging(
  snList: readonly string[],
  key: DeviceStoreKey,
  isDone: (sn: string) => boolean,
): Promise<Failure | undefined> {
  await untilShown(key, () => snList.every(isDone));
  const lagging = [...new Set(snList)].filter((sn) => !isDone(sn));
  const areRead = await Promise.all(lagging.map((sn) => readAfterBase(sn, key)));
  return areRead.every(Boolean) ? undefined : failedReply();
}

/** Reads a section after the base information, whose request has a short limit, and so finds out a silent device. */
export const readAfterBase = (sn: string, key: DeviceStoreKey) =>
  deviceManager.reloadSections(sn, [DeviceStoreKey.baseInfo, key]);

/** Waits until this holds for what devices have in a section, or until the reports count as lost. */
export function untilShown(key: DeviceStoreKey, holds: () => boolean): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(end, REPORT_GRACE_MS);
    const stopWatching = deviceManager.watchSection(key, () => holds() && end());
    function end(): void {
      clearTimeout(timer);
      stopWatching();
      resolve();
    }
    if (holds()) end();
  });
}

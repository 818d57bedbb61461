/*
 * Takes a file through two space checks, one send and a wait for the cabinets, in that order, so
 * nothing is sent when room is known to be short. The first stage that fails ends the call with
 * its text, and undefined stands for success.
 */
import { sendOnce } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { postCabinetUpgrade } from '../../../api/endpoints/cabinets';
import { getCabinetBcpResidualSpace, hasDiskFreeSpaceAbove } from '../../../api/endpoints/topology';
import { lastingDevice } from '../../../api/stores/terms';
import { formatMessage } from '../../../foundation/messages/lookup';
import { untilCabinetsAreDone } from '../../../screens/led/untilCabinetsAreDone';

/** Adds a file to the cabinet library of a device, if there is room for it. Gives the reason when that did not work. */
export async function uploadToLibrary(sn: string, file: File): Promise<string | undefined> {
  const device = lastingDevice(sn);
  if (!(await hasDiskFreeSpaceAbove(file.size))) return formatMessage({ id: 'cabinet-pack-import-space-0' });
  const space = await getCabinetBcpResidualSpace(device);
  // Only a successful answer can stop the upload here, and a file of exactly the remaining size
  // still passes.
  if (isSuccess(space) && space.data < file.size) return formatMessage({ id: 'cabinet-pack-import-space-1' });
  const failure = await sendOnce(postCabinetUpgrade({ query: { sn }, form: { file } }, device));
  // A certain refusal skips the wait, while a failure in doubt waits for the cabinets before it is
  // reported.
  const isDone = (!failure || failure.isInDoubt) && (await untilCabinetsAreDone(sn));
  if (failure) return describeRefusal(failure);
  return isDone ? undefined : formatMessage({ id: 'http-code-data-timeout-error' });
}

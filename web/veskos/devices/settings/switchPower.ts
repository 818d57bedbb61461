import { sendOnce } from '../../api/changes/confirmChange';
import type { Failure } from '../../api/client/serviceReply';
import { putNodePower } from '../../api/endpoints/nodeSettings';
import { showRestart } from '../../device/reports/followRestarts';
import { DeviceOnlineState, PowerMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { nodeIdOf } from './nodeSettings';

/**
 * Restarts a device or shuts it down. One that goes down at once may leave without an answer, which is no failure. A
 * restart is followed until the device is back, as one that was begun on the maintenance page.
 */
export async function switchPower(sn: string, command: PowerMode): Promise<Failure | undefined> {
  const failure = await sendOnce(putNodePower({ nodeId: nodeIdOf(sn), command }, { sn }));
  const isGone = readDeviceBaseInfo(sn)?.online === DeviceOnlineState.offline;
  if (failure && !(failure.isInDoubt && isGone)) return failure;
  if (command === PowerMode.restart) showRestart(sn);
  return undefined;
}

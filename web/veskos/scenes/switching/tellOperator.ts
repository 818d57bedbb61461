import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

/** True when there is an obstacle. The operator has then been told of it. */
export function tellObstacle(obstacle: string | undefined): boolean {
  if (obstacle) toast.warning(obstacle);
  return Boolean(obstacle);
}

/** The service answers for all devices of the screens at once, and names none. The page may know the one at fault. */
export const tellServiceRefusal = (reply: Failure, knownReason?: string) =>
  toast.error(knownReason ?? describeRefusal(reply));

/** In one message, since a second one would push the first off the page. */
export function tellDoubt(snList: readonly string[], wereRead: boolean): void {
  const name = snList.map((sn) => readDeviceBaseInfo(sn)?.deviceName ?? sn).join(', ');
  toast.error(formatMessage({ id: wereRead ? 'switching-not-confirmed' : 'switching-unknown' }, { name }));
}

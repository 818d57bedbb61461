import { pause } from '../../../common/pause';
import type { ServiceReply } from '../../api/client/serviceReply';
import { lastingOn } from '../../api/stores/terms';
import { conditionOf } from '../../device/capabilities/obstacles';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { devicesOf, findScreens } from './switchTargets';
import type { Turn } from './Turn';

export const isBusy = (reply: ServiceReply) => reply.code === ReplyCode.busy;

/** A busy device is asked again after this time. */
export const BUSY_PAUSE_MS = 100;

/** So late a device may say what keeps it busy. */
const STATE_DELAY_MS = 300;

/** Whether a device is at the switch, preset or key frames of somebody else, which do not last. */
const isAtShow = (sn: string) => ['switching', 'previewing'].includes(conditionOf(readDeviceBaseInfo(sn) ?? {}));

/**
 * Sends a press, and again while a device is busy with that of somebody else, until it is free. Other work of a device may
 * last, so its refusal counts, unless the press has to be done in any case. Meanwhile the same key again is the same press.
 */
export async function sendUntilFree(
  turn: Turn,
  send: () => Promise<ServiceReply>,
  { isMeant, mustBeDone }: { isMeant(): boolean; mustBeDone?: boolean },
): Promise<ServiceReply> {
  const request = send();
  const sentAtMs = performance.now();
  const snList = devicesOf(findScreens(turn.guids));
  // Devices that have left the project belong to somebody else.
  const areOurs = lastingOn(snList);
  const isPassing = () => mustBeDone || performance.now() - sentAtMs < STATE_DELAY_MS || snList.some(isAtShow);
  let reply = await request;
  for (let isRepeated = true; isRepeated && isBusy(reply) && isMeant(); ) {
    // One that has just become free gets the press once more.
    isRepeated = isPassing();
    turn.isWaiting = true;
    await pause(BUSY_PAUSE_MS);
    if (!areOurs() || !isMeant()) break;
    reply = await send();
  }
  turn.isWaiting = false;
  return reply;
}

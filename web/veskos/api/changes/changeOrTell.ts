import { createQueue } from '../../../common/createQueue';
import { type ChangeReply, cancelledReply, type Failure } from '../client/serviceReply';
import { lasting, lastingAll } from '../stores/terms';
import { repeatChange } from './repeatChange';
import { tellRefusal } from './tellRefusal';

/** Makes the changes of one device, one after the other. What still waits when that has left is not made any more. */
const createChanges = (sn: string) => createQueue(() => lasting(sn), cancelledReply());

/** @owner request */
const queues = new Map<string, ReturnType<typeof createChanges>>();

/**
 * Makes a change of this device that does no harm twice, and gives the failure if there is one. A later change of the
 * device waits, since a repetition must not undo it.
 */
export function changeInTurn(sn: string, send: () => Promise<ChangeReply>): Promise<Failure | undefined> {
  const inTurn = queues.get(sn) ?? createChanges(sn);
  queues.set(sn, inTurn);
  // Without a device nobody knows whose end would make a repetition mean something else.
  const isStillMeant = sn ? lasting(sn) : lastingAll();
  return inTurn(() => repeatChange(send, { isStillMeant }));
}

/**
 * Makes a change like `changeInTurn`, and tells the operator when this device has not taken it. True when it was made and
 * the device has not ended meanwhile, so that an action of several changes stops there.
 */
export async function changeOrTell(sn: string, send: () => Promise<ChangeReply>): Promise<boolean> {
  const isSame = lasting(sn);
  const failure = await changeInTurn(sn, send);
  if (failure) tellRefusal(sn, failure);
  return !failure && isSame();
}

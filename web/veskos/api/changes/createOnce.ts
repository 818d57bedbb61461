import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { ChangeReply, Failure } from '../client/serviceReply';
import { ownedBy } from '../stores/owners';
import { confirmChange, readAnswer } from './confirmChange';

/** What the service may have made, or may still be making, and the page could not find. */
const unsettled = ownedBy('device', new Set<string>());

/**
 * Creates a thing and confirms it. Gives the failure, or the answer if one came. A slow service may make the thing after
 * the operator has heard that no answer came. So the next try for the same first looks for it, and makes no second one.
 *
 * `what` says all that was chosen for the thing, after the serial number of its device, if it has one. `isMade` finds it
 * among what the page has read since the press: who has seen it before wants another one.
 */
export async function createOnce<Data>(
  what: string,
  send: () => Promise<ChangeReply<Data>>,
  read: () => Promise<Failure | undefined>,
  isMade: () => boolean,
): Promise<{ failure?: Failure; answer?: Data }> {
  if (unsettled.has(what)) {
    const failure = await read();
    if (failure) return { failure };
    unsettled.delete(what);
    if (isMade()) return {};
  }
  const request = send();
  const failure = await confirmChange(request, read, isMade).finally(read);
  if ((!failure || failure.code === ReplyCode.failure) && !isMade()) unsettled.add(what);
  return { failure, answer: await readAnswer(request) };
}

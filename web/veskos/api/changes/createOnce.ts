import { pause } from '../../../common/pause';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { type ChangeReply, cancelledReply, type Failure } from '../client/serviceReply';
import { ownedBy } from '../stores/owners';
import { lasting } from '../stores/terms';
import { changeAndRead, LATE_MS, readAnswer, SETTLED_MS } from './confirmChange';

interface Unsettled {
  settledAtMs: number;
  isMade(): boolean;
}

/** What the service may have made, or may still be making, and the page could not find. */
const unsettled = ownedBy('device', new Map<string, Unsettled>());

/**
 * Makes a thing, and gives the failure. A slow service may make it after the operator has heard that no answer came.
 * So the next try for the same first looks for it until it has come or can come no more, and makes no second one.
 *
 * `what` says all that was chosen for the thing, after the serial number of its device, if it has one. `isMade` finds it
 * among what the page has read since the press: who has seen it before wants another one.
 */
export async function makeOnce(
  what: string,
  make: () => Promise<Failure | undefined>,
  read: () => Promise<Failure | undefined>,
  isMade: () => boolean,
): Promise<Failure | undefined> {
  const isOpen = lasting();
  const earlier = unsettled.get(what);
  while (earlier) {
    const failure = await read();
    if (failure) return failure;
    if (earlier.isMade() || performance.now() >= earlier.settledAtMs) break;
    await pause(LATE_MS);
  }
  unsettled.delete(what);
  if (earlier && isMade()) return undefined;
  if (!isOpen()) return cancelledReply();
  const failure = await make();
  if (failure?.code === ReplyCode.failure && !isMade()) {
    unsettled.set(what, { settledAtMs: performance.now() + SETTLED_MS, isMade });
  }
  return failure;
}

/** Makes a thing once that no report tells of. Gives the failure, or the answer if one came. */
export async function createOnce<Data>(
  what: string,
  send: () => Promise<ChangeReply<Data>>,
  read: () => Promise<Failure | undefined>,
  isMade: () => boolean,
): Promise<{ failure?: Failure; answer?: Data }> {
  let request: Promise<ChangeReply<Data>> | undefined;
  async function make() {
    request = send();
    return changeAndRead(request, read, isMade);
  }
  const failure = await makeOnce(what, make, read, isMade);
  // The list could not be read after a success, of which the operator may hear as a doubt.
  if (!failure && !isMade()) unsettled.set(what, { settledAtMs: performance.now(), isMade });
  return { failure, answer: request && (await readAnswer(request)) };
}

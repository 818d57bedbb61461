import { pause } from '../../../common/pause';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { type ChangeReply, cancelledReply, type Failure, isSuccess, type ServiceReply } from '../client/serviceReply';
import { lasting } from '../stores/terms';
import { findFailure, openReply } from './openReply';

/** How long the service may still be busy with a request that it has not answered in time. */
export const LATE_MS = 1000;
/** How long after the page has looked for a change in vain a slow service may still make it. */
export const SETTLED_MS = 4000;

/** Reads what the devices have. Gives the data, or nothing if that is in a store now. */
type Reading<Data> = () => Promise<ServiceReply<Data>> | Promise<Failure | undefined>;

/**
 * Sends a change, and gives nothing once it was made. Without an answer that is for the devices to say, since the
 * service often carries out what it does not answer. Whoever took this for a refusal would make a second thing.
 *
 * `isDone` looks for the change in what was read, and gives nothing when that does not tell. Of two readings the last one
 * counts, since the first may have been too early. After the end of its project a change that was not taken counts as
 * cancelled: the next project cannot tell whether it was made, and its operator need not know.
 *
 * `show` puts what the devices have onto the page, for a change that comes later still. By default `read` does that.
 */
export async function confirmChange<Data>(
  request: Promise<ChangeReply>,
  read: Reading<Data>,
  isDone: (data: Data) => boolean | undefined,
  show: () => unknown = read,
): Promise<Failure | undefined> {
  const isOpen = lasting();
  const reply = openReply(await request);
  if (isSuccess(reply)) return undefined;
  logger.warn('[confirmChange] a change was not taken', reply);
  if (!isOpen()) return cancelledReply();
  if (reply.code !== ReplyCode.failure) return reply;
  const look = async () => {
    const answer = await read();
    return answer && !isSuccess(answer) ? undefined : isDone(answer?.data as Data);
  };
  let isSeen = await look();
  if (!isSeen && isOpen()) {
    await pause(LATE_MS);
    isSeen = await look();
  }
  if (!isOpen()) return cancelledReply();
  if (isSeen) return undefined;
  if (isSeen === false && !reply.isUnanswered) return reply;
  // A slow service may still make it. Often no report tells of that, and the page would go on showing what was before.
  setTimeout(() => isOpen() && show(), SETTLED_MS);
  return { ...reply, isInDoubt: true };
}

/**
 * Makes a change that no report tells of, and has `read` put what the devices have onto the page: once after an answer, and
 * without one as `confirmChange` does.
 */
export async function changeAndRead(
  request: Promise<ChangeReply>,
  read: () => Promise<Failure | undefined>,
  isDone: () => boolean,
): Promise<Failure | undefined> {
  let isRead = false;
  async function look() {
    const failure = await read();
    isRead = !failure;
    return failure;
  }
  const failure = await confirmChange(request, look, isDone, read);
  if (!isRead) await read();
  return failure;
}

/**
 * Gives the failure of a change that acts anew each time, such as a restart or an upgrade. It must not be sent again, and
 * nothing can be read. Without an answer, what it has begun may be under way.
 */
export const sendOnce = async (request: Promise<ChangeReply>) => findFailure(openReply(await request));

/** Says whether an answer came that took a change. */
export const isTaken = async (request: Promise<ChangeReply>) => isSuccess(openReply(await request));

/**
 * Gives one answer for requests that have left together, once all are answered: the first that was not taken, if there is
 * one. None of them is kept back by another.
 */
export async function joinAnswers(first: Promise<ChangeReply>, others: readonly Promise<ChangeReply>[]) {
  const requests = [first, ...others];
  const areTaken = await Promise.all(requests.map(isTaken));
  return requests[areTaken.indexOf(false)] ?? first;
}

/** Gives what the answer to a change says, if one came that took it. */
export async function readAnswer<Data>(request: Promise<ChangeReply<Data>>): Promise<Data | undefined> {
  const reply = openReply(await request);
  return isSuccess(reply) ? reply.data : undefined;
}

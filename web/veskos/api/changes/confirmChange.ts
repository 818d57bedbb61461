import { pause } from '../../../common/pause';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { type ChangeReply, type Failure, isSuccess } from '../client/serviceReply';
import { openReply } from './openReply';

/** How long the service may still be busy with a request that it has not answered in time. */
export const LATE_MS = 1000;

/**
 * Sends a change, and gives nothing once it was made. Without an answer that is for the devices to say, since the
 * service often carries out what it does not answer. Whoever took this for a refusal would make a second thing.
 *
 * `read` brings the page up to date, and gives false when that has failed. `isDone` says whether the page shows the
 * change.
 */
export async function confirmChange(
  request: Promise<ChangeReply>,
  read: () => Promise<unknown>,
  isDone: () => boolean,
): Promise<Failure | undefined> {
  const reply = openReply(await request);
  if (isSuccess(reply)) {
    if (!isDone()) await read();
    return undefined;
  }
  logger.warn('[confirmChange] a change was not taken', reply);
  if (reply.code !== ReplyCode.failure) {
    // The refusal may be due to an outdated page.
    void read();
    return reply;
  }
  const isRead = (await read()) !== false;
  if (isDone()) return undefined;
  await pause(LATE_MS);
  const isReadAgain = (await read()) !== false;
  if (isDone()) return undefined;
  return isRead || isReadAgain ? reply : { ...reply, isInDoubt: true };
}

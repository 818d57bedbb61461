import { pause } from '../../../common/pause';
import { logger } from '../../foundation/logging/logger';
import { type ChangeReply, cancelledReply, isSuccess, type ServiceReply } from '../client/serviceReply';
import { openReply } from './openReply';

const PAUSES_MS = [500, 2000, 4000];

/**
 * Sends a change that does no harm twice until it is taken, and gives the last answer. So whatever was put on air for a
 * moment, such as a cursor or a plain colour, is taken off again. What is wanted no more is not sent again.
 */
export async function sendUntilTaken<Data>(
  send: () => Promise<ChangeReply<Data>>,
  isWanted = () => true,
): Promise<ServiceReply<Data>> {
  for (const pauseMs of [...PAUSES_MS, undefined]) {
    const reply = openReply(await send());
    if (isSuccess(reply) || pauseMs === undefined) return reply;
    logger.warn('[sendUntilTaken] a change is sent again', reply);
    if (isWanted()) await pause(pauseMs);
    if (!isWanted()) break;
  }
  return cancelledReply();
}

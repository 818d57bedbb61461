import { type AnyReply, type Failure, isSuccess, type ServiceReply } from '../client/serviceReply';

/**
 * Opens the answer to a change. Whoever does so has to read what the devices have when none came, so
 * `scripts/checkFloors.mjs` says who may.
 */
export const openReply = <Data>(reply: AnyReply<Data>) => reply as ServiceReply<Data>;

/** Gives the failure of a change, if there is one. Without an answer it may have been made all the same. */
export function findFailure(reply: ServiceReply): Failure | undefined {
  if (isSuccess(reply)) return undefined;
  return reply.isUnanswered && !reply.isOfReading ? { ...reply, isInDoubt: true } : reply;
}

import type { ChangeReply } from '../client/serviceReply';
import { repeatChange } from './repeatChange';
import { tellRefusal } from './tellRefusal';

/**
 * Makes a change that does no harm twice, and tells the operator when this device has not taken it. True when it was
 * made.
 */
export async function changeOrTell(sn: string, send: () => Promise<ChangeReply>): Promise<boolean> {
  const failure = await repeatChange(send);
  if (failure) tellRefusal(sn, failure);
  return !failure;
}

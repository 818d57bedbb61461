import { createQueue } from '../../../common/createQueue';
import type { ServiceReply } from '../client/serviceReply';

/**
 * Makes the `send` of an optimistic change whose requests leave one after the other for each device. Of two quick
 * changes of the same thing, the device would else keep the older one whenever that arrives last.
 */
export function inOrder<Edits>(send: (sn: string, edits: Edits) => Promise<ServiceReply>): typeof send {
  const queues = new Map<string, ReturnType<typeof createQueue>>();
  return (sn, edits) => {
    const inTurn = queues.get(sn) ?? createQueue();
    queues.set(sn, inTurn);
    return inTurn(() => send(sn, edits));
  };
}

import type { AnyReply, ServiceReply } from '../client/serviceReply';

/**
 * Opens the answer to a change. Whoever does so has to read what the devices have when none came, so
 * `scripts/checkFloors.mjs` says who may.
 */
export const openReply = <Data>(reply: AnyReply<Data>) => reply as ServiceReply<Data>;

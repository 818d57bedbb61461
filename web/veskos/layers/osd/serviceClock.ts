import { isSuccess } from '../../api/client/serviceReply';
import { getSystemNtp } from '../../api/endpoints/system';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { createAtom } from '../../foundation/stores/atom';

/** The service's clock minus that of the page, in milliseconds. A clock on the screen shows the time of the service. */
export const clockDiffAtom = createAtom('clock-diff', 0);

/** Reads the clock of the service. Without an answer the old difference stays. */
export async function refreshServiceClockOffset(): Promise<void> {
  const reply = await getSystemNtp({});
  if (isSuccess(reply) && reply.data) clockDiffAtom.set(reply.data.timestamp * 1000 - Date.now());
}

/**
 * Reads the clock at each new connection, as it may have been set while there was none. Gives the function that ends
 * this.
 */
export function followServiceClock(): () => void {
  const read = ({ state }: { state: string }) => void (state === 'connected' && refreshServiceClockOffset());
  read(serviceConnectionAtom.get());
  return serviceConnectionAtom.subscribe(read);
}

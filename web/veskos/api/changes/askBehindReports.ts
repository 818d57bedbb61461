import { isSuccess, type ServiceReply } from '../client/serviceReply';

/**
 * Asks for a list, and again when a report has changed the shown one meanwhile. The answer may be older than that
 * report, which does not come twice.
 */
export async function askBehindReports<Data>(
  ask: () => Promise<ServiceReply<Data>>,
  readShown: () => unknown,
): Promise<ServiceReply<Data>> {
  const before = readShown();
  const reply = await ask();
  return isSuccess(reply) && readShown() !== before ? askBehindReports(ask, readShown) : reply;
}

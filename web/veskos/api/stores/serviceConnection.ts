import { createAtom } from '../../foundation/stores/atom';
import type { Failure } from '../client/serviceReply';

/**
 * The state of the connection to the device service. In any state but "connected", what the page shows may no longer be
 * true. The console tries again by itself.
 */
export type ServiceConnection =
  | { state: 'connecting' | 'connected' | 'lost' }
  /** Reports arrive, but the service does not give its lists of devices and projects. */
  | { state: 'refused'; failure: Failure };

export const serviceConnectionAtom = createAtom<ServiceConnection>('service-connection', { state: 'connecting' });

import { EventBus } from '../../web/veskos/foundation/instances/EventBus';

/** The sockets that the tested page has opened, oldest first. A test has them tell what the service would. */
export const sockets: { emit(type: string, data: unknown): void }[] = [];

/**
 * Stands in for the socket of a page, which needs a thread of the browser. Use it as
 * `vi.mock('…/protocol/WsWorker', () => import('…/support/pageSockets'))`.
 */
export class WsWorker extends EventBus<Record<string, unknown>> {
  stop = () => this.removeAllListeners();
  constructor() {
    super();
    sockets.push(this);
  }
}

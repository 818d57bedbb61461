import { EventBus } from '../foundation/instances/EventBus';

/**
 * Hands the messages of the command worker to the page. Many may listen, but only one may carry the messages out: a
 * second one would take every screen to air twice.
 */
export class PageChannelEmitter<Message> extends EventBus<{ message: Message }> {
  private __hasGlobalHandler = false;

  /** Does nothing while another handler is there. Gives the function that ends it. */
  handle(handler: (message: Message) => void): () => void {
    if (this.__hasGlobalHandler) return () => {};
    this.__hasGlobalHandler = true;
    const stop = this.on('message', handler);
    return () => {
      this.__hasGlobalHandler = false;
      stop();
    };
  }

  destroy(): void {
    this.__hasGlobalHandler = false;
    this.removeAllListeners();
  }
}

import { EventBus } from '../foundation/instances/EventBus';

/**
 * Passes the messages of the command worker to the page. Many may listen, but only one may carry the messages out: a
 * second one would take every screen to air twice.
 */
export class PageChannelEmitter<Message> extends EventBus<{ message: Message }> {
  private __hasGlobalHandler = false;

  /** Adds the handler, unless another one is there. Gives the function that removes it. */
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

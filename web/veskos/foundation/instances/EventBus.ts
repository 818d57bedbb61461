import { logger } from '../logging/logger';

type Listener<Value> = (value: Value) => void;

/** A set of named channels. Listeners are called in the order of their arrival, and one that fails stops no other. */
export class EventBus<Channels> {
  private listeners: { [Name in keyof Channels]?: readonly Listener<Channels[Name]>[] } = {};

  on<Name extends keyof Channels>(name: Name, listener: Listener<Channels[Name]>): () => void {
    this.listeners[name] = [...(this.listeners[name] ?? []), listener];
    return () => this.off(name, listener);
  }

  off<Name extends keyof Channels>(name: Name, listener: Listener<Channels[Name]>): void {
    this.listeners[name] = this.listeners[name]?.filter((other) => other !== listener);
  }

  emit<Name extends keyof Channels>(name: Name, value: Channels[Name]): void {
    const fail = (error: unknown) => logger.error(`[EventBus] a listener of "${String(name)}" failed`, error);
    for (const listener of this.listeners[name] ?? []) {
      try {
        const outcome: unknown = listener(value);
        if (outcome instanceof Promise) outcome.catch(fail);
      } catch (error) {
        fail(error);
      }
    }
  }

  /** Removes the listeners of a channel, or without a name those of every channel. */
  removeAllListeners(name?: keyof Channels): void {
    if (name === undefined) this.listeners = {};
    else delete this.listeners[name];
  }
}

import { logger } from '../../veskos/foundation/logging/logger';

export interface Subscription {
  unsubscribe(): void;
}

type Consumer<First, Second> = (first: First, second: Second) => void;

const INERT: Subscription = { unsubscribe: () => {} };

/** Calls all callbacks that have joined, in the order in which they came. One that fails stops no other. */
export class ConsumerSet<First = unknown, Second = unknown> {
  private consumers = new Map<symbol, Consumer<First, Second>>();

  get size(): number {
    return this.consumers.size;
  }

  /** Adds a callback. The same one may be there several times, and nothing is stored without one. */
  subscribe(consumer?: Consumer<First, Second>): Subscription {
    if (!consumer) return INERT;
    const { consumers } = this;
    const key = Symbol();
    consumers.set(key, consumer);
    return { unsubscribe: () => consumers.delete(key) };
  }

  emit(first: First, second: Second): void {
    // The list is copied, so that whoever joins or leaves because of this call changes only the next one.
    for (const consumer of [...this.consumers.values()]) {
      try {
        consumer(first, second);
      } catch (error) {
        logger.error('[ConsumerSet] a consumer failed', error);
      }
    }
  }

  clear(): void {
    this.consumers = new Map();
  }
}

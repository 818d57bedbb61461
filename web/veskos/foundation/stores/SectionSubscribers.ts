import type { StoreApi } from 'zustand/vanilla';
import type { DeviceState } from './deviceSections';
import type { DeviceStoreKey } from './deviceStoreKey';

/** The id that distinguishes the subscriptions of one subscriber from those of others. */
export type SubscribeId = symbol | string;

interface Subscription {
  readonly callback: (sn: string, value: unknown) => void;
  seen: unknown;
}

/** The subscribers of one section of one device. They share a listener, so changes of other sections cost nothing. */
export class SectionSubscribers {
  private readonly subscriptions = new Map<SubscribeId, Subscription>();
  private value: unknown;
  /** Ends the listening. Missing while the section waits for its device. */
  private unsub?: () => void;

  constructor(
    readonly sn: string,
    readonly key: DeviceStoreKey,
  ) {}

  get isEmpty(): boolean {
    return this.subscriptions.size === 0;
  }

  add(id: SubscribeId, callback: Subscription['callback']): void {
    this.subscriptions.set(id, { callback, seen: this.value });
  }

  remove(id: SubscribeId): void {
    this.subscriptions.delete(id);
  }

  /** Follows a store from now on. Its present value is not announced. */
  attachTo(store: StoreApi<DeviceState>): void {
    this.value = store.getState()[this.key];
    for (const subscription of this.subscriptions.values()) subscription.seen = this.value;
    this.unsub = store.subscribe(() => this.tell(store.getState()[this.key]));
  }

  end(): void {
    this.unsub?.();
    this.subscriptions.clear();
  }

  private tell(value: unknown): void {
    if (Object.is(value, this.value)) return;
    this.value = value;
    // A callback may change the section again. The callbacks after it then get only the newest value, and only once.
    for (const subscription of this.subscriptions.values()) {
      if (Object.is(subscription.seen, this.value)) continue;
      subscription.seen = this.value;
      subscription.callback(this.sn, this.value);
    }
  }
}

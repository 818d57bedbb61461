import { createStore, type StoreApi } from 'zustand/vanilla';
import { logger } from '../logging/logger';
import type { Change } from './change';
import { afterBatch } from './changeBatch';
import { DEVICE_STORE_DEFAULTS, type DeviceSections, type DeviceState, type SectionValue } from './deviceSections';
import { DeviceStoreKey } from './deviceStoreKey';
import { SectionSubscribers, type SubscribeId } from './SectionSubscribers';

export { DeviceStoreKey };

export type DeviceStore = StoreApi<DeviceState>;
export type DeviceSnListener = (snList: string[]) => void;
export type SectionCallback<Key extends DeviceStoreKey> = (sn: string, value: DeviceState[Key]) => void;

/** Called with the states before and after a write, and without states when the device was added or removed. */
type Watcher = (sn: string, now?: DeviceState, before?: DeviceState) => void;

const MAC_SUFFIX_GROUPS = 3;

export const createDeviceStore = (): DeviceStore =>
  createStore<DeviceState>(() => structuredClone(DEVICE_STORE_DEFAULTS));

/**
 * The stores of all devices, one for each. A write replaces a whole section, and subscribers are told only when the
 * value is another object than before, so a stored value must never be changed in place.
 */
export class DeviceManagerBase {
  /** The id of the open project, which the page's manager keeps up to date. */
  currentProjectIdentify?: string;

  protected readonly devices = new Map<string, DeviceStore>();
  private deviceSnListeners: readonly DeviceSnListener[] = [];
  private readonly subscriptions = new Map<string, SectionSubscribers>();
  /** The watchers by serial number. Those without a number watch every device. */
  private readonly watchers = new Map<string | undefined, Set<Watcher>>();
  private readonly snMacMap = new Map<string, string>();

  registerDevice(sn: string): void {
    if (this.devices.has(sn)) return;
    const store = createDeviceStore();
    this.devices.set(sn, store);
    store.subscribe((now, before) => this.tellWatchers(sn, now, before));
    for (const subscribers of this.subscriptionsOf(sn)) subscribers.attachTo(store);
    this.tellWatchers(sn);
    this.notifyDeviceSnListeners();
    logger.info('[DeviceManagerBase] registerDevice', { sn, ...this.describeDeviceList() });
  }

  hasDevice(sn: string): boolean {
    return this.devices.has(sn);
  }

  /** Removes a device and ends its subscriptions. When it comes back, its subscribers have to subscribe again. */
  removeDevice(sn: string, mac?: string): void {
    for (const subscribers of this.subscriptionsOf(sn)) this.drop(subscribers);
    if (mac) this.snMacMap.delete(mac.toLowerCase());
    const removed = this.devices.delete(sn);
    if (removed) {
      this.tellWatchers(sn);
      this.notifyDeviceSnListeners();
    }
    logger.info('[DeviceManagerBase] removeDevice', { sn, mac, removed, ...this.describeDeviceList() });
  }

  /** Empties the store. The device stays registered. */
  removeStore(sn: string): void {
    this.devices.get(sn)?.setState({}, true);
  }

  getDeviceSNList(): string[] {
    return [...this.devices.keys()];
  }

  addDeviceSnListener(listener: DeviceSnListener): () => void {
    this.deviceSnListeners = [...this.deviceSnListeners, listener];
    logger.info('[DeviceManagerBase] addDeviceSnListener', { listenerCount: this.deviceSnListeners.length });
    return () => this.removeDeviceSnListener(listener);
  }

  removeDeviceSnListener(listener: DeviceSnListener): void {
    this.deviceSnListeners = this.deviceSnListeners.filter((other) => other !== listener);
    logger.info('[DeviceManagerBase] removeDeviceSnListener', { listenerCount: this.deviceSnListeners.length });
  }

  notifyDeviceSnListeners(): void {
    for (const listener of this.deviceSnListeners) listener(this.getDeviceSNList());
  }

  getDeviceStoreByKey<Key extends DeviceStoreKey>(sn: string, key: Key): DeviceState[Key] | undefined {
    return this.devices.get(sn)?.getState()[key];
  }

  getDeviceListStoreByKey<Key extends DeviceStoreKey>(snList: readonly string[], key: Key) {
    return snList.map((sn) => ({ sn, data: this.getDeviceStoreByKey(sn, key) }));
  }

  /**
   * Finds a section by the last three groups of a MAC address, by which a linked input names the device that feeds it.
   * Null means that there is no such device.
   */
  getDeviceStoreByKeyOfMAC<Key extends DeviceStoreKey>(macSuffix: string, key: Key) {
    const suffix = macSuffix.toLowerCase();
    const hasSuffix = (one: string | undefined) => one !== undefined && this.hasMacSuffix(one, suffix);
    // A device may have gone since, and another one may have its address now.
    const known = this.snMacMap.get(suffix);
    const sn = hasSuffix(known) ? known : this.getDeviceSNList().find(hasSuffix);
    if (sn === undefined) return null;
    this.snMacMap.set(suffix, sn);
    return this.getDeviceStoreByKey(sn, key);
  }

  /** Replaces a section. For a device that is not registered, it does nothing and gives nothing. */
  updateDeviceStoreByKey<Key extends DeviceStoreKey>(sn: string, key: Key, value: DeviceSections[Key] | undefined) {
    const store = sn ? this.devices.get(sn) : undefined;
    if (!store) return undefined;
    const state = store.getState();
    if (!Object.is(state[key], value)) store.setState({ ...state, [key]: value }, true);
    return value;
  }

  /** Changes a section. The change gets no value if the section has none yet. */
  changeDeviceSection<Key extends DeviceStoreKey>(sn: string, key: Key, change: Change<SectionValue<Key>>): void {
    if (!this.devices.has(sn)) return;
    this.updateDeviceStoreByKey(sn, key, change(this.readOrDefault(sn, key)) as DeviceSections[Key] | undefined);
  }

  protected readOrDefault<Key extends DeviceStoreKey>(sn: string, key: Key): SectionValue<Key> {
    return (this.getDeviceStoreByKey(sn, key) ?? (DEVICE_STORE_DEFAULTS as DeviceState)[key]) as SectionValue<Key>;
  }

  /** Replaces a section of several devices. Entries without a device are left out. */
  updateDeviceStoreByKeys<Key extends DeviceStoreKey>(
    key: Key,
    entries: readonly { sn?: string; data: DeviceSections[Key] | undefined }[] | undefined,
  ): void {
    // The entries may come unchecked from a message.
    if (!Array.isArray(entries)) return;
    for (const entry of entries) if (entry?.sn) this.updateDeviceStoreByKey(entry.sn, key, entry.data);
  }

  /** Marks a section as loaded. */
  updateDeviceStoreByDataLoadList(sn: string, key: DeviceStoreKey): void {
    const loaded = this.getDeviceStoreByKey(sn, DeviceStoreKey.dataLoadList) ?? [];
    if (!loaded.includes(key)) this.updateDeviceStoreByKey(sn, DeviceStoreKey.dataLoadList, [...loaded, key]);
  }

  /**
   * Subscribes to sections, in place of the earlier subscription with the same id. A subscription waits for a device
   * that is not registered yet.
   */
  subscribeToDeviceStores<Key extends DeviceStoreKey>(
    key: Key,
    snList: readonly string[],
    callback: SectionCallback<Key>,
    subscribeId: SubscribeId,
  ): () => void {
    const subscribed = [...snList];
    // The type cast is safe, because the section under this key has the type that the callback expects.
    for (const sn of subscribed)
      this.openSection(sn, key).add(subscribeId, callback as SectionCallback<DeviceStoreKey>);
    return () => this.unsubscribeToDeviceStores(key, subscribed, subscribeId);
  }

  unsubscribeToDeviceStores(key: DeviceStoreKey, snList: readonly string[], subscribeId: SubscribeId): void {
    for (const sn of snList) {
      const subscribers = this.subscriptions.get(this.getSubscriptionIdentifier(sn, key));
      subscribers?.remove(subscribeId);
      if (subscribers?.isEmpty) this.drop(subscribers);
    }
  }

  clearAllSubscriptions(): void {
    for (const subscribers of this.subscriptions.values()) this.drop(subscribers);
  }

  getSubscriptionIdentifier(sn: string, key: DeviceStoreKey): string {
    return `${sn}_${key}`;
  }

  /**
   * Watches a device for a view. Unlike a subscription, a watcher is also told when the device is added or removed, and
   * outlives both. It is called for every section, at the end of a batch, and has to compare the values itself.
   */
  watchDevice(sn: string, onChange: () => void): () => void {
    let isWatched = true;
    const tell = () => {
      if (isWatched) onChange();
    };
    const stop = this.watch(sn, () => afterBatch(tell));
    return () => {
      isWatched = false;
      stop();
    };
  }

  /** Calls back for every new value of one section, of any device. There is no value once the device is removed. */
  watchSection<Key extends DeviceStoreKey>(key: Key, onChange: SectionCallback<Key>): () => void {
    const last = new Map(this.getDeviceSNList().map((sn) => [sn, this.getDeviceStoreByKey(sn, key)]));
    return this.watch(undefined, (sn, now, before) => {
      if (now && now[key] === before?.[key]) return;
      const value = this.getDeviceStoreByKey(sn, key);
      if (value === last.get(sn)) return;
      if (value === undefined) last.delete(sn);
      else last.set(sn, value);
      onChange(sn, value);
    });
  }

  private watch(sn: string | undefined, onChange: Watcher): () => void {
    const watchers = this.watchers.get(sn) ?? new Set();
    const own: Watcher = (...change) => onChange(...change);
    this.watchers.set(sn, watchers.add(own));
    return () => void watchers.delete(own);
  }

  private tellWatchers(...change: Parameters<Watcher>): void {
    for (const watched of [undefined, change[0]]) {
      for (const watcher of this.watchers.get(watched) ?? []) watcher(...change);
    }
  }

  /** Finds a device's subscriptions by their records, because the ids of a device "A_1" also begin with "A_". */
  private subscriptionsOf(sn: string): SectionSubscribers[] {
    return [...this.subscriptions.values()].filter((subscribers) => subscribers.sn === sn);
  }

  private openSection(sn: string, key: DeviceStoreKey): SectionSubscribers {
    const identifier = this.getSubscriptionIdentifier(sn, key);
    const known = this.subscriptions.get(identifier);
    if (known) return known;

    const subscribers = new SectionSubscribers(sn, key);
    const store = this.devices.get(sn);
    if (store) subscribers.attachTo(store);
    this.subscriptions.set(identifier, subscribers);
    return subscribers;
  }

  private drop(subscribers: SectionSubscribers): void {
    subscribers.end();
    this.subscriptions.delete(this.getSubscriptionIdentifier(subscribers.sn, subscribers.key));
  }

  private hasMacSuffix(sn: string, suffix: string): boolean {
    const ports = this.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo)?.ethernet?.ethernet?.infos ?? [];
    return ports.some(({ mac }) => mac && mac.split(':').slice(-MAC_SUFFIX_GROUPS).join(':').toLowerCase() === suffix);
  }

  private describeDeviceList() {
    return { snList: this.getDeviceSNList(), listenerCount: this.deviceSnListeners.length };
  }
}

type Watcher<Value> = (value: Value, flag: boolean) => void;

/** Keeps values by key. The watchers of a key hear at once of every write. */
export class WatchableData<Data extends object> {
  readonly data: Data;
  private readonly callbacks: { [Key in keyof Data]?: Watcher<Data[Key]>[] } = {};

  constructor(initial: Data) {
    this.data = { ...initial };
  }

  /** Writes a value. The flag is handed to the watchers, and silences none. */
  set<Key extends keyof Data>(key: Key, value: Data[Key], flag = true): void {
    this.data[key] = value;
    this.__trigger(key, value, flag);
  }

  get<Key extends keyof Data>(key: Key): Data[Key] {
    return this.data[key];
  }

  __watch<Key extends keyof Data>(key: Key, callback: Watcher<Data[Key]>): void {
    this.callbacks[key] = [...(this.callbacks[key] ?? []), callback];
  }

  unwatch<Key extends keyof Data>(key: Key, callback: Watcher<Data[Key]>): void {
    this.callbacks[key] = this.callbacks[key]?.filter((watcher) => watcher !== callback);
  }

  __clearWatch(key: keyof Data): void {
    delete this.callbacks[key];
  }

  __trigger<Key extends keyof Data>(key: Key, value: Data[Key], flag = true): void {
    for (const callback of this.callbacks[key] ?? []) callback(value, flag);
  }
}

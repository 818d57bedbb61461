import { logger } from '../logging/logger';
import { SharedSlot } from './sharedSlot';

type Namespace<Value> = Record<string, Value>;

const slot: SharedSlot<StaticCache> = new SharedSlot(
  () => new StaticCache(),
  '[StaticCache] 使用壳层注入实例替换 chunk 本地缓存单例',
);

/** Values that last as long as the page, by namespace. An object from `create` only gives access to them. */
export class StaticCache<Value = unknown> {
  static getInstance = () => slot.get();
  static setSharedInstance = (instance?: StaticCache | null) => slot.adopt(instance);

  private readonly namespaces = new Map<string, Namespace<unknown>>();

  constructor(private readonly namespaceId = '') {}

  create<Item = unknown>(namespaceId: string): StaticCache<Item> {
    const view = new StaticCache<Item>(namespaceId);
    if (namespaceId) view.getAll();
    return view;
  }

  /** Gives a value. Gives null while the namespace is empty, and undefined when only the key is missing. */
  getItem(key: string): Value | null | undefined {
    const all = this.getAll();
    if (Object.hasOwn(all, key)) return all[key];
    return this.getLength() === 0 ? null : undefined;
  }

  /** Stores a value. Numbers here are counters, so anything but a safe integer is stored as 0. */
  setItem(key: string, value: Value): void {
    const all: Namespace<unknown> = this.getAll();
    const isUnsafe = typeof value === 'number' && !Number.isSafeInteger(value);
    if (isUnsafe) logger.error('[StaticCache] 设置值不是安全整数，已兜底为 0', { key, valueType: typeof value });
    all[key] = isUnsafe ? 0 : value;
  }

  /** Removes an entry, and gives the entries that remain. */
  removeItem(key: string): Namespace<Value> | null {
    if (this.getLength() === 0) return null;
    const { [key]: _removed, ...remaining } = this.getAll();
    return this.replace(remaining);
  }

  getLength(): number {
    return Object.keys(this.getAll()).length;
  }

  clear(): void {
    this.replace({});
  }

  /** Gives the namespace itself, not a copy. */
  getAll(): Namespace<Value> {
    return (slot.get().namespaces.get(this.namespaceId) as Namespace<Value> | undefined) ?? this.replace({});
  }

  private replace(namespace: Namespace<Value>): Namespace<Value> {
    if (!this.namespaceId) throw new Error('[StaticCache] getItem/setItem 只能在 create() 返回的实例上调用');
    slot.get().namespaces.set(this.namespaceId, namespace);
    return namespace;
  }
}

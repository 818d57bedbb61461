import { type KeyValueStorage, pageStorage } from '../storage/pageStorage';

export interface GeneratorOptions {
  storage?: Omit<KeyValueStorage, 'removeItem'> & Partial<KeyValueStorage>;
  storageKey?: string;
  uuidFactory?: () => string;
}

/** The state of an id generator, kept as JSON text. What `load` gives has not been checked yet. */
export function storedState<State>(defaultKey: string, options: GeneratorOptions) {
  const { storage = pageStorage, storageKey = defaultKey } = options;
  return {
    load(): Partial<State> | undefined {
      const text = storage.getItem(storageKey);
      return text ? (JSON.parse(text) ?? {}) : undefined;
    },
    save: (state: State) => storage.setItem(storageKey, JSON.stringify(state)),
    remove: () => storage.removeItem?.(storageKey),
  };
}

/** Makes the checks for an id generator. Each generator fails with its own kind of error. */
export function checksFailingWith(Failure: new (message: string) => Error) {
  return {
    requireUuid(uuid: unknown): string {
      if (typeof uuid === 'string' && uuid) return uuid;
      throw new Failure('uuid is required');
    },
    requireInteger(name: string, value: unknown, min: number, max: number): number {
      if (typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max) return value;
      throw new Failure(`${name} must be an integer between ${min} and ${max}`);
    },
  };
}

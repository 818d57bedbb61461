export interface RememberedChoice<Value> {
  /** Gives what was chosen on this page, else what is stored, and nothing when there is neither. */
  get(): Value | undefined;
  set(value: Value): void;
  /** Uses a value for the life of the page only. */
  use(value: Value): void;
  subscribe(listener: () => void): () => void;
}

/** Makes a choice that survives a reload. Where storage is absent or full it still holds for the life of the page. */
export function createRememberedChoice<Value extends string | number>(
  key: string,
  parse: (stored: string) => Value | undefined,
): RememberedChoice<Value> {
  const listeners = new Set<() => void>();
  let chosen: Value | undefined;

  function readStored(): Value | undefined {
    try {
      const stored = localStorage.getItem(key);
      return stored ? parse(stored) : undefined;
    } catch {
      return undefined;
    }
  }

  function use(value: Value): void {
    chosen = value;
    for (const listener of listeners) listener();
  }

  return {
    get: () => chosen ?? readStored(),
    use,
    set(value) {
      try {
        localStorage.setItem(key, String(value));
      } catch (error) {
        console.warn(`The choice of "${key}" could not be stored.`, error);
      }
      use(value);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

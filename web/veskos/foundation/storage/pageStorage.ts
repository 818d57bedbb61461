import { logger } from '../logging/logger';

export type KeyValueStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** The page's local storage. It never throws. */
export const pageStorage = createPageStorage(() => globalThis.localStorage);

/** The same for what outlives a reload of the page, but not its window. */
export const windowStorage = createPageStorage(() => globalThis.sessionStorage);

/**
 * What the storage does not take (a worker has none, a browser may forbid it, it may be full) is kept in memory for
 * the life of the page. The storage is asked for at each use, because asking may throw as well.
 */
export function createPageStorage(findStorage: () => KeyValueStorage | undefined): KeyValueStorage {
  /** Null stands for a removal. */
  const unsaved = new Map<string, string | null>();

  function write(key: string, value: string | null): void {
    const isFirstAttempt = !unsaved.has(key);
    unsaved.set(key, value);
    try {
      const storage = findStorage();
      if (!storage) return;
      if (value === null) storage.removeItem(key);
      else storage.setItem(key, value);
      unsaved.delete(key);
    } catch (error) {
      if (isFirstAttempt) logger.warn('[pageStorage] not saved, kept until the page closes', { key, error });
    }
  }

  return {
    getItem(key) {
      const kept = unsaved.get(key);
      if (kept !== undefined) return kept;
      try {
        return findStorage()?.getItem(key) ?? null;
      } catch {
        return null;
      }
    },
    setItem: write,
    removeItem: (key) => write(key, null),
  };
}

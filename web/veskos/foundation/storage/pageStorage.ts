import { logger } from '../logging/logger';
import { afterBatch } from '../stores/changeBatch';

export type KeyValueStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** The page's local storage. It never throws. */
export const pageStorage = createPageStorage(() => globalThis.localStorage);

/** The storage that outlives a reload of the page, but not its window. It never throws, either. */
export const windowStorage = createPageStorage(() => globalThis.sessionStorage);

/**
 * Makes a storage that keeps in memory what the browser does not take, for the life of the page. A worker has no
 * storage, a browser may forbid it, and it may be full. The storage is asked for at each use, because even that may
 * throw. The browser gets a value at the end of the batch, since writing takes longer than all else before the request
 * of a press.
 */
export function createPageStorage(findStorage: () => KeyValueStorage | undefined): KeyValueStorage {
  /** The values that the browser did not take, or has yet to get. Null means that the key was removed. */
  const unsaved = new Map<string, string | null>();

  function write(key: string, value: string | null): void {
    const isFirstAttempt = !unsaved.has(key);
    unsaved.set(key, value);
    afterBatch(() => save(key, isFirstAttempt));
  }

  function save(key: string, isFirstAttempt: boolean): void {
    const value = unsaved.get(key);
    if (value === undefined) return;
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

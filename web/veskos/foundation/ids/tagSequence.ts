import type { DeviceReportTag } from '../enums/reportTags';
import { type KeyValueStorage, pageStorage } from '../storage/pageStorage';
import { afterBatch } from '../stores/changeBatch';

/** A report tag, or its decimal text. Both name the same kind of request. */
export type SequenceTag = DeviceReportTag | `${number}`;

const STORAGE_KEY = 'vesko:request-seq';

/** The numbers of the page's requests. They show whether a reply or report is out of date. */
export const tagSequence = createTagSequence(pageStorage);

/**
 * Makes the counter of requests. All kinds share it, so a number names one request, and the later of two requests has
 * the higher one. It is stored and never lowered: after a reload, a low number would make fresh replies look out of date.
 */
export function createTagSequence(storage: KeyValueStorage) {
  // The latest numbers of this window. Another window may raise the stored one, but that must not make replies stale.
  const latest = new Map<string, number>();
  let newestNumber: number | undefined;
  const listeners = new Set<(newest: number) => void>();

  function readStored(): number {
    const stored = Number(storage.getItem(STORAGE_KEY));
    return Number.isSafeInteger(stored) && stored > 0 ? stored : 0;
  }

  /** Gives the highest number of all kinds. */
  function newest(): number {
    newestNumber ??= readStored();
    return newestNumber;
  }

  /** Gives the number of the last request of this kind, or 0 before the first one. */
  const current = (tag: SequenceTag | ''): number => latest.get(String(tag)) ?? 0;

  /** Raises the number of a kind to the value. A lower value changes nothing. */
  function set(tag: SequenceTag | '', value: number): void {
    if (!Number.isSafeInteger(value) || value <= current(tag)) return;
    latest.set(String(tag), value);
    if (value <= newest()) return;
    newestNumber = value;
    afterBatch(publish);
  }

  /** Tells the newest number to the other threads and windows. */
  function publish(): void {
    for (const tell of listeners) tell(newest());
    if (newest() > readStored()) storage.setItem(STORAGE_KEY, String(newest()));
  }

  /** Tells the newest number, now and whenever it rises. Gives the function that ends it. */
  function follow(tell: (newest: number) => void): () => void {
    listeners.add(tell);
    tell(newest());
    return () => void listeners.delete(tell);
  }

  /** Gives the number for the next request. Without a tag it is of no kind that later ones could make stale. */
  function next(tag: SequenceTag | '' = ''): number {
    const value = Math.max(newest(), readStored()) + 1;
    set(tag, value);
    return value;
  }

  /**
   * Whether an answer to one of this page's requests is out of date. A number below 1, or none, belongs to no request
   * and is never out of date.
   */
  const isStale = (tag: SequenceTag, seq: number | undefined) => seq !== undefined && seq > 0 && seq < current(tag);

  return { next, newest, follow, current, set, isStale };
}

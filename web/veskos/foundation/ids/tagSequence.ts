import type { DeviceReportTag } from '../enums/reportTags';
import { type KeyValueStorage, pageStorage } from '../storage/pageStorage';

/** A report tag, or its decimal text. Both name the same counter. */
export type SequenceTag = DeviceReportTag | `${number}`;

const STORAGE_KEY_PREFIX = 'vesko:request-seq:';

/** The page's request counters, one per kind of request. They show whether a reply or report is out of date. */
export const tagSequence = createTagSequence(pageStorage);

/**
 * Makes the counters of requests. They are stored and never lowered: after a reload, a low number would make fresh
 * replies look out of date.
 */
export function createTagSequence(storage: KeyValueStorage) {
  // The latest numbers of this window. Another window may raise the stored ones, but that must not make replies stale.
  const latest = new Map<string, number>();

  function readStored(tag: SequenceTag): number {
    const stored = Number(storage.getItem(STORAGE_KEY_PREFIX + tag));
    return Number.isSafeInteger(stored) && stored > 0 ? stored : 0;
  }

  /** Gives the number of the last request, or 0 before the first of its kind. */
  function current(tag: SequenceTag): number {
    const value = latest.get(String(tag)) ?? readStored(tag);
    latest.set(String(tag), value);
    return value;
  }

  /** Raises the counter to the value. A lower value changes nothing. */
  function set(tag: SequenceTag, value: number): void {
    if (!Number.isSafeInteger(value) || value <= current(tag)) return;
    latest.set(String(tag), value);
    if (value > readStored(tag)) storage.setItem(STORAGE_KEY_PREFIX + tag, String(value));
  }

  /** Gives the number for the next request. */
  function next(tag: SequenceTag): number {
    const value = Math.max(current(tag), readStored(tag)) + 1;
    set(tag, value);
    return value;
  }

  /**
   * Whether an answer to one of this page's requests is out of date. A number below 1, or none, belongs to no request
   * and is never out of date.
   */
  const isStale = (tag: SequenceTag, seq: number | undefined) => seq !== undefined && seq > 0 && seq < current(tag);

  return { next, current, set, isStale };
}

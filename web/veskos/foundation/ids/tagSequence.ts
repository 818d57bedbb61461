import type { DeviceReportTag } from '../enums/reportTags';
import { type KeyValueStorage, pageStorage } from '../storage/pageStorage';

/** A report tag, or its decimal text: both name the same counter. */
export type SequenceTag = DeviceReportTag | `${number}`;

const STORAGE_KEY_PREFIX = 'vesko:request-seq:';

/** The page's request counters, one per kind of request, by which a late reply or report is known. */
export const tagSequence = createTagSequence(pageStorage);

/** The counters are stored and never lowered: after a reload, a low number would make fresh replies look stale. */
export function createTagSequence(storage: KeyValueStorage) {
  // Another window may raise the stored number. Its requests do not overtake ours, so we compare with our own.
  const latest = new Map<string, number>();

  function readStored(tag: SequenceTag): number {
    const stored = Number(storage.getItem(STORAGE_KEY_PREFIX + tag));
    return Number.isSafeInteger(stored) && stored > 0 ? stored : 0;
  }

  /** 0 before the first request of its kind. */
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

  /** The number for the request that is about to leave. */
  function next(tag: SequenceTag): number {
    const value = Math.max(current(tag), readStored(tag)) + 1;
    set(tag, value);
    return value;
  }

  /** For answers to this page's own requests. A number below 1, or none, answers no request and is never stale. */
  const isStale = (tag: SequenceTag, seq: number | undefined) => seq !== undefined && seq > 0 && seq < current(tag);

  return { next, current, set, isStale };
}

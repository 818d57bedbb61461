// The log in the browser's local storage, which has little room and serves only where the database does not work.
import { isRecord } from '../../isRecord';
import { readLogMaxItems } from '../readLogConfig';
import { groupByBucket, type LogBucket, type PersistedLogRow } from './persistedRow';

const KEY_PREFIX = '__BRIXHOLM_BROWSER_LOGS__:';
const FORMAT_VERSION = 1;
const MAX_BUCKET_SIZE = 500_000;

export function appendToLocalStorage(rows: readonly PersistedLogRow[]): void {
  for (const { bucket, rows: added } of groupByBucket(rows)) {
    const key = keyOf(bucket);
    writeBucket(key, [...readBucket(key), ...added]);
  }
}

/** Removes the days that are not to be kept, and the surplus since the limits were lowered. */
export function cleanLocalStorage(keptDates: readonly string[]): void {
  for (const key of Object.keys(localStorage)) {
    const date = readDate(key);
    if (date === undefined) continue;
    if (keptDates.includes(date)) writeBucket(key, readBucket(key));
    else localStorage.removeItem(key);
  }
}

const keyOf = ({ category, bucketDate }: LogBucket) => `${KEY_PREFIX}${category}:${bucketDate}`;

const isRow = (value: unknown): value is PersistedLogRow => isRecord(value);

/** The day in the key of a bucket, or nothing when the key belongs to none. */
function readDate(key: string): string | undefined {
  const [category, ...date] = key.startsWith(KEY_PREFIX) ? key.slice(KEY_PREFIX.length).split(':') : [];
  return category === undefined || date.length === 0 ? undefined : date.join(':');
}

function readBucket(key: string): PersistedLogRow[] {
  try {
    const bucket: unknown = JSON.parse(localStorage.getItem(key) ?? '');
    return isRecord(bucket) && Array.isArray(bucket.rows) ? bucket.rows.filter(isRow) : [];
  } catch {
    return [];
  }
}

function writeBucket(key: string, rows: readonly PersistedLogRow[]): void {
  localStorage.setItem(key, JSON.stringify({ version: FORMAT_VERSION, rows: trimRows(rows) }));
}

/** The newest rows, as many as the limits allow. */
function trimRows(rows: readonly PersistedLogRow[]): PersistedLogRow[] {
  const kept = rows
    .toSorted((a, b) => Date.parse(a.timestamp) - Date.parse(b.timestamp) || (a.storedAt ?? 0) - (b.storedAt ?? 0))
    .slice(-readLogMaxItems());
  let size = kept.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);
  const first = kept.findIndex(({ sizeBytes }) => {
    if (size <= MAX_BUCKET_SIZE) return true;
    size -= sizeBytes;
    return false;
  });
  return first < 0 ? [] : kept.slice(first);
}

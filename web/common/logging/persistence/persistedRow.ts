import { formatLocalDay } from '../localTime';
import type { LogEntry } from '../logEntry';
import { safeStringify } from '../safeStringify';

/** A line of the log as the browser keeps it. */
export interface PersistedLogRow extends LogEntry {
  /** The id that the database gives the row. */
  id?: number;
  /** The local day of the line, as in "2024-03-05". */
  bucketDate: string;
  /** When the row was stored, in milliseconds since 1970, like all times that are numbers here. */
  storedAt: number;
  timestamp: string;
  args: unknown[];
  /** The length of the row's JSON text, by which all limits count. */
  sizeBytes: number;
}

/** The rows of one category and one day. They are limited together. */
export interface LogBucket {
  category: string;
  bucketDate: string;
}

export function toPersistRow(entry: LogEntry): PersistedLogRow {
  const now = new Date();
  const timestamp = entry.timestamp || now.toISOString();
  const time = new Date(timestamp);
  const row = {
    ...entry,
    timestamp,
    bucketDate: formatLocalDay(Number.isNaN(time.getTime()) ? now : time),
    storedAt: now.getTime(),
    args: (entry.args ?? []).map(toStorable),
  };
  return { ...row, sizeBytes: safeStringify(row).length };
}

/** The buckets of these rows, in the order in which they first appear. */
export function groupByBucket(rows: readonly PersistedLogRow[]): { bucket: LogBucket; rows: PersistedLogRow[] }[] {
  const groups = new Map<string, { bucket: LogBucket; rows: PersistedLogRow[] }>();
  for (const row of rows) {
    const { category, bucketDate } = row;
    const key = `${category}::${bucketDate}`;
    const group = groups.get(key) ?? { bucket: { category, bucketDate }, rows: [] };
    groups.set(key, group);
    group.rows.push(row);
  }
  return [...groups.values()];
}

/** Whether the value stays the same however it is stored. */
export const isPrimitiveLogArg = (value: unknown): boolean =>
  value === undefined || value === null || ['string', 'number', 'boolean'].includes(typeof value);

function toStorable(value: unknown): unknown {
  if (isPrimitiveLogArg(value)) return value;
  try {
    return structuredClone(value);
  } catch {
    return String(value);
  }
}

import { formatLocalDay, formatLocalTime, formatTimeZone } from '../localTime';
import { type LogEntry, LogLevel } from '../logEntry';
import type { LogStore } from '../outputs';
import { readLogKeepDays, readLogNumber, readLogStore } from '../readLogConfig';
import { appendToDatabase, cleanDatabase } from './databaseLog';
import { appendToLocalStorage, cleanLocalStorage } from './localStorageLog';
import { type PersistedLogRow, toPersistRow } from './persistedRow';
import { pushBounded } from './pushBounded';

/** How many rows are written at once. As soon as there are so many, they wait no longer. */
const BATCH_ROWS = 200;
const CLEANUP_INTERVAL_MS = 30_000;
const CLEANUP_IDLE_LIMIT_MS = 2000;
const CLEANUP_DELAY_MS = 1500;
const MINOR_LEVELS: readonly LogLevel[] = [LogLevel.trace, LogLevel.debug, LogLevel.info];

/** Whether this code runs in a page. Workers have no local storage, and mostly nothing to say that pages do not say. */
const isPage = () => typeof window !== 'undefined';

/**
 * Keeps the lines of a page that runs outside the desktop shell, which would otherwise keep them. They wait in a queue
 * and are written in batches, to the database or, where that does not work, to the local storage.
 */
export class LogPersistence implements LogStore {
  /** Lines that stay in memory only, for whoever inspects the page. */
  readonly infoLog: string[] = [];
  readonly errorLog: string[] = [];

  private persistQueue: PersistedLogRow[] = [];
  private flushTimer?: ReturnType<typeof setTimeout>;
  private activeFlush?: Promise<void>;
  private hasCleanedAtStart = false;
  private lastCleanupAt = 0;
  /** Cancels the clean-up that waits for its turn, while there is one. */
  private cancelCleanup?: () => void;

  persist(entry: LogEntry): void {
    if (!isPage()) return;
    try {
      if (!this.hasCleanedAtStart) this.runCleanup();
      this.hasCleanedAtStart = true;
      const row = toPersistRow(entry);
      if (this.persistQueue.length >= readLogNumber('LOG_BROWSER_PERSIST_MAX_QUEUE')) this.dropLeastImportant();
      this.persistQueue.push(row);
      if (this.persistQueue.length >= BATCH_ROWS) {
        void this.flush();
        return;
      }
      this.flushTimer ??= setTimeout(() => this.flush(), readLogNumber('PERSIST_FLUSH_DEBOUNCE_MS'));
      this.scheduleCleanup();
    } catch {
      // An error here is dropped, because the log must not stop what it tells about.
    }
  }

  /** Writes all rows that wait. It never fails. */
  flush(): Promise<void> {
    clearTimeout(this.flushTimer);
    this.flushTimer = undefined;
    this.activeFlush ??= this.flushQueue()
      .catch(() => {})
      .finally(() => {
        this.activeFlush = undefined;
      });
    return this.activeFlush;
  }

  /** Removes old days and surplus rows. Rows may have gone to either store, so both are cleaned. */
  async cleanup(): Promise<void> {
    if (!isPage()) return;
    const dates = listKeptDates();
    try {
      cleanLocalStorage(dates);
    } finally {
      if (hasDatabase()) await cleanDatabase(dates);
    }
  }

  info = (text: string): void => this.keepLine(this.infoLog, text);
  error = (text: string): void => this.keepLine(this.errorLog, text);

  private keepLine(lines: string[], text: string): void {
    const now = new Date();
    const date = `${formatLocalDay(now, '/')} ${formatLocalTime(now)} ${formatTimeZone(now)}`;
    pushBounded(lines, `[${date}] ${text}\n`, readLogNumber('BROWSER_LOG_MAX_LENGTH'));
  }

  private dropLeastImportant(): void {
    const place = this.persistQueue.findIndex(({ level }) => MINOR_LEVELS.includes(level));
    this.persistQueue.splice(Math.max(0, place), 1);
  }

  private async flushQueue(): Promise<void> {
    if (this.persistQueue.length === 0) return;
    try {
      while (this.persistQueue.length > 0) await writeBatch(this.persistQueue.splice(0, BATCH_ROWS));
    } finally {
      this.scheduleCleanup();
    }
  }

  private scheduleCleanup(): void {
    if (this.cancelCleanup || Date.now() - this.lastCleanupAt < CLEANUP_INTERVAL_MS) return;
    const run = () => this.runCleanup();
    if ('requestIdleCallback' in window) {
      const id = requestIdleCallback(run, { timeout: CLEANUP_IDLE_LIMIT_MS });
      this.cancelCleanup = () => cancelIdleCallback(id);
    } else {
      const id = setTimeout(run, CLEANUP_DELAY_MS);
      this.cancelCleanup = () => clearTimeout(id);
    }
  }

  private runCleanup(): void {
    this.cancelCleanup?.();
    this.cancelCleanup = undefined;
    this.lastCleanupAt = Date.now();
    this.cleanup().catch(() => {});
  }
}

/** The stored log of this page. */
export const BrowserLogPersistence = new LogPersistence();

const hasDatabase = () => Boolean(globalThis.indexedDB);

async function writeBatch(rows: readonly PersistedLogRow[]): Promise<void> {
  if (readLogStore() === 'indexeddb' && hasDatabase()) {
    try {
      await appendToDatabase(rows);
      return;
    } catch {
      // The next batch tries the database again.
    }
  }
  appendToLocalStorage(rows);
}

/** The days whose lines are kept: today, and some before it. */
function listKeptDates(): string[] {
  return Array.from({ length: readLogKeepDays() }, (_, daysAgo) => {
    const day = new Date();
    day.setDate(day.getDate() - daysAgo);
    return formatLocalDay(day);
  });
}

// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { Dexie } from 'dexie';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LOG_DB_SCHEMA } from '../config';
import { LogCategory, type LogEntry, LogLevel } from '../logEntry';
import type { LogPersistence } from './BrowserLogPersistence';

/**
 * Months count from zero, so 11 is December. Local noon falls on the day in TODAY in whatever time
 * zone the tests run.
 */
const NOW = new Date(2024, 11, 21, 12);
const TODAY = '2024-12-21';
const STORAGE_KEY = '__BRIXHOLM_BROWSER_LOGS__:';

let log: LogPersistence;

beforeEach(async () => {
  // The modules keep state, such as the database that databaseLog.ts has opened. Without the
  // reset, the import below would return a log still tied to the factory of the test before.
  vi.resetModules();
  // The time stands still, or the clean-up at the start of the page would run beside the steps of a test.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'requestIdleCallback'], now: NOW });
  vi.stubGlobal('indexedDB', new IDBFactory());
  localStorage.clear();
  log = new (await import('./BrowserLogPersistence')).LogPersistence();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const configure = (settings: object) => vi.stubGlobal('__LOG_CONFIG__', settings);

const entry = (message: string | number, details: Partial<LogEntry> = {}): LogEntry => ({
  level: LogLevel.warn,
  category: LogCategory.default,
  message: String(message),
  timestamp: new Date().toISOString(),
  ...details,
});

const write = (count: number, details?: Partial<LogEntry>) => {
  for (let line = 1; line <= count; line++) log.persist(entry(line, details));
};

/**
 * Reads through a connection of its own, and so sees what was committed. Rows come in the order of
 * their ids and buckets in that of their keys, on which the expected lists depend.
 */
async function readDatabase() {
  const db = new Dexie('browser-logs', { indexedDB, IDBKeyRange });
  db.version(LOG_DB_SCHEMA.version).stores(LOG_DB_SCHEMA.tables);
  const [rows, buckets] = await Promise.all([db.table('applogs').toArray(), db.table('logBuckets').toArray()]);
  db.close();
  return { rows, messages: rows.map(({ message }) => message), buckets };
}

const readStorage = (key: string) =>
  JSON.parse(localStorage.getItem(STORAGE_KEY + key) ?? '{"rows":[]}').rows.map(({ message }: LogEntry) => message);

// The first line starts a timer of 500 ms (400 + 99 + 1), which later lines do not push back. 1 +
// 198 = 199 lines stay one short of a batch, so only the timer can cause the flush.
test('lines wait for a fixed time, or until there are 200', async () => {
  const flush = vi.spyOn(log, 'flush');
  write(1);
  vi.advanceTimersByTime(400);
  write(198);
  vi.advanceTimersByTime(99);
  expect(flush).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(flush).toHaveBeenCalledTimes(1);
  await log.flush();
  // The 200th line calls flush itself, and the explicit call joins that write and gets its
  // promise.
  write(200);
  const writing = log.flush();
  expect(log.flush()).toBe(writing);
  await writing;
  expect(log.flush()).not.toBe(writing);
  expect((await readDatabase()).messages).toHaveLength(399);
});

test('a stored line can be read like the original', async () => {
  // Half an hour before midnight of the day before: the bucket must follow the line's own local
  // day, not the day of storing.
  const timestamp = new Date(2024, 11, 20, 23, 30).toISOString();
  const args = [{ id: 1 }, () => 'code', undefined];
  log.persist(entry('b', { timestamp, args, category: LogCategory.http, source: 'root/a.ts:1' }));
  // This timestamp is no date, so the row falls into the bucket of today.
  log.persist(entry('a', { timestamp: 'once' }));
  await log.flush();
  const { rows, buckets } = await readDatabase();
  expect(rows).toMatchObject([
    { message: 'b', timestamp, bucketDate: '2024-12-20', storedAt: NOW.getTime(), source: 'root/a.ts:1' },
    { message: 'a', bucketDate: TODAY, args: [] },
  ]);
  expect(rows[0].args).toEqual([{ id: 1 }, expect.stringContaining('code'), undefined]);
  expect(buckets).toMatchObject([
    { key: `default::${TODAY}`, count: 1 },
    { key: 'http::2024-12-20', count: 1, sizeBytes: rows[0].sizeBytes, oldestTimestamp: timestamp },
  ]);
});

test.each([
  [LogLevel.debug, '500'],
  [LogLevel.error, '1'],
])('a full queue gives up a line of level %s first', async (level, lost) => {
  const blocked = vi.spyOn(log, 'flush').mockResolvedValue();
  for (let line = 1; line <= 1001; line++) log.persist(entry(line, line === 500 ? { level } : {}));
  blocked.mockRestore();
  await log.flush();
  const { messages } = await readDatabase();
  expect(messages).toHaveLength(1000);
  expect(messages).not.toContain(lost);
});

test('a bucket keeps its newest lines, and leaves those of other categories alone', async () => {
  configure({ LOG_BROWSER_MAX_ITEMS: 3 });
  log.persist(entry('error', { timestamp: new Date(2024, 11, 21, 1).toISOString() }));
  // The hours are out of order because time, not arrival, must decide. One of the four rows is too
  // many: the walk by timestamp removes hour 2 and stops at hour 3, the new oldest. The line
  // "error" is older still, but the filter on the category passes it over.
  for (const hour of [5, 2, 4, 3]) {
    const timestamp = new Date(2024, 11, 21, hour).toISOString();
    log.persist(entry(hour, { timestamp, category: LogCategory.http }));
  }
  await log.flush();
  const { messages, buckets } = await readDatabase();
  expect(messages).toEqual(['error', '5', '4', '3']);
  expect(buckets).toMatchObject([{ count: 1 }, { count: 3, oldestTimestamp: new Date(2024, 11, 21, 3).toISOString() }]);
});

test('a bucket keeps to its size', async () => {
  // Three rows of about 2.4 million make 7.2 million, above the limit of 5 million; without the
  // first, 4.8 million remain. The local storage does the same below with 3 × 240,000 against
  // 500,000.
  write(3, { args: ['x'.repeat(2_400_000)] });
  await log.flush();
  expect((await readDatabase()).messages).toEqual(['2', '3']);
  vi.stubGlobal('indexedDB', undefined);
  write(3, { args: ['x'.repeat(240_000)] });
  await log.flush();
  expect(readStorage(`default:${TODAY}`)).toEqual(['2', '3']);
});

test('a batch that the database refuses goes whole to the local storage, and the next one to the database', async () => {
  // The rows are already added when storing the bucket's counts fails. The transaction must take
  // them back, or "a" would turn up in the database at the end.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new Error('full');
  });
  log.persist(entry('a'));
  log.persist(entry('b', { category: LogCategory.ws }));
  await log.flush();
  put.mockRestore();
  expect([readStorage(`default:${TODAY}`), readStorage(`ws:${TODAY}`)]).toEqual([['a'], ['b']]);
  write(1);
  await log.flush();
  expect((await readDatabase()).messages).toEqual(['1']);
});

test('a database that could not be opened is tried again for the next batch', async () => {
  vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new Error('busy');
  });
  // The clean-up at the start of the page is left out, because it must not be the one that fails.
  vi.spyOn(log, 'cleanup').mockResolvedValue();
  log.persist(entry('a'));
  await log.flush();
  log.persist(entry('b'));
  await log.flush();
  expect([readStorage(`default:${TODAY}`), (await readDatabase()).messages]).toEqual([['a'], ['b']]);
});

test('a line that no store takes stops nothing', async () => {
  vi.stubGlobal('indexedDB', undefined);
  const { localStorage } = window;
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => expect.unreachable() });
  write(1);
  await log.flush();
  vi.stubGlobal('localStorage', localStorage);
  log.persist(entry('later'));
  await log.flush();
  expect(readStorage(`default:${TODAY}`)).toEqual(['later']);
});

test('both stores lose the days that are not kept', async () => {
  const days = [18, 19, 21].map((day) => new Date(2024, 11, day, 12).toISOString());
  for (const store of ['indexeddb', 'localstorage']) {
    configure({ LOG_BROWSER_STORE: store });
    for (const timestamp of days) log.persist(entry(timestamp, { timestamp }));
    await log.flush();
  }
  // This key has the prefix but no day after a further colon, so readDate finds none and the
  // clean-up must leave it.
  localStorage.setItem(`${STORAGE_KEY}note`, 'not a bucket');
  await log.cleanup();
  const { messages, buckets } = await readDatabase();
  expect([messages, buckets.map(({ bucketDate }) => bucketDate)]).toEqual([days.slice(1), ['2024-12-19', TODAY]]);
  expect(Object.keys(localStorage).sort()).toEqual([
    `${STORAGE_KEY}default:2024-12-19`,
    `${STORAGE_KEY}default:${TODAY}`,
    `${STORAGE_KEY}note`,
  ]);
});

test('clean-ups keep a distance', async () => {
  const cleanup = vi.spyOn(log, 'cleanup').mockResolvedValue();
  // The first line cleans up at once. At 29 s the interval of 30 s is not over, so nothing is
  // scheduled. At 31 s it is, and the second of the two lines finds a clean-up already waiting.
  write(2);
  vi.advanceTimersByTime(29_000);
  write(1);
  vi.advanceTimersByTime(2000);
  expect(cleanup).toHaveBeenCalledTimes(1);
  write(2);
  vi.advanceTimersByTime(2000);
  expect(cleanup).toHaveBeenCalledTimes(2);
  await log.flush();
});

test('the lines in memory have a time and are limited', () => {
  configure({ BROWSER_LOG_MAX_LENGTH: 2 });
  for (const text of ['a', 'b', 'c']) log.error(text);
  // The offset depends on the machine, so the time is matched by a pattern.
  expect(log.errorLog).toEqual(
    ['b', 'c'].map((text) => expect.stringMatching(`^\\[2024/12/21 12:00:00 GMT[+-]\\d{4}] ${text}\n$`)),
  );
  expect(log.infoLog).toEqual([]);
});

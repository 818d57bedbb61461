/*
 * Runs the database manager against an in-memory IndexedDB and checks order, upgrades, failures
 * and waiting. Each test gets an empty factory and its own manager, and further managers or raw
 * connections play the part of other windows and workers. The timing tests replace the clock, so
 * that the wait limits pass without real delay.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../logging/logger';
import { DATABASE_WAIT_LIMIT_MS, DBManager } from './dbManager';

let manager: DBManager;

// The manager is made directly and not through getInstance, so no opening, overdue count or
// failure flag carries over from one test to the next.
beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.spyOn(logger, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  manager = new DBManager();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Opens a connection like that of another window, which is not closed for an upgrade. */
function openElsewhere(version: number, table: string) {
  return new Promise<IDBDatabase>((resolve) => {
    const request = indexedDB.open('vesko', version);
    request.onupgradeneeded = () => request.result.createObjectStore(table, { keyPath: 'key' });
    request.onsuccess = () => resolve(request.result);
  });
}

test('calls made before the database is open keep their order, and a worker sees the result', async () => {
  const devices = [{ ip: '10.0.0.9' }];
  // All seven calls share one opening and queue behind it in call order. Only the second read of
  // 'a' gives a value: the first comes before any write, and 'b' is read after its removal.
  const results = await Promise.all([
    manager.getItem('a'),
    manager.setItem('a', 1),
    manager.setItem('a', devices),
    manager.getItem('a'),
    manager.setItem('b', 2),
    manager.removeItem('b'),
    manager.getItem('b'),
  ]);
  expect(results.filter((result) => result !== undefined)).toEqual([devices]);
  expect(await new DBManager().getItem('a')).toEqual(devices);
  expect(await manager.open()).toBe(await manager.open());
  expect(logger.error).not.toHaveBeenCalled();
});

test('a later declaration keeps the settings, and a page without it keeps the new table', async () => {
  // The declaration comes while version 1 is still opening for the write. It waits for that
  // opening, closes it and opens version 2, and the write must survive the switch.
  await Promise.all([manager.setItem('a', 1), manager.database('vesko', { notes: 'id' }, 2)]);
  await (await manager.open()).table('notes').put({ id: 5 });
  expect(await new DBManager().getItem('a')).toBe(1);
  expect(await (await manager.open()).table('notes').count()).toBe(1);
});

// Dexie multiplies its version numbers by ten, so the default version 1 is 10 for IndexedDB. The
// stored versions are thus below, equal to and above the one asked for.
test.each([1, 10, 70])('a database of stored version %i without the table is mended', async (version) => {
  (await openElsewhere(version, 'other')).close();
  await manager.setItem('a', 1);
  expect(await manager.getItem('a')).toBe(1);
});

test('a database that does not open is logged, not remembered, and tried again', async () => {
  const open = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('damaged', 'UnknownError');
  });
  // Two failed reads in a row log one error, since the flag set by the first silences the second.
  expect([await manager.getItem('a'), await manager.getItem('a')]).toEqual([undefined, undefined]);
  await manager.setItem('a', 1);
  // Unlike setItem, removeItem does not catch a failed opening, so it rejects and adds nothing to
  // the log.
  await expect(manager.removeItem('a')).rejects.toThrow('damaged');
  expect(vi.mocked(logger.error).mock.calls.map(([message]) => message)).toEqual(['getItem error', 'setItem error']);

  // The failed opening was dropped from the map, so the next call opens the database anew.
  open.mockRestore();
  await manager.setItem('a', 2);
  expect(await manager.getItem('a')).toBe(2);
});

test('a database that opens late is no error and loses no setting', async () => {
  await manager.setItem('a', 1);
  const late = new DBManager();
  const { open } = indexedDB;
  const opened = vi.spyOn(indexedDB, 'open').mockImplementation(function (this: IDBFactory, ...args) {
    // The clock jumps by 10,000 ms during the opening. That is past the 2,000 ms for a blocked
    // database, but within the 30,000 ms for one that is merely late.
    vi.advanceTimersByTime(5 * DATABASE_WAIT_LIMIT_MS);
    return open.apply(this, args);
  });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  expect(await late.getItem('a')).toBe(1);
  expect(opened).toHaveBeenCalled();
  expect(logger.error).not.toHaveBeenCalled();
});

test('a change keeps what other windows write, and writes nothing when the old value cannot be read', async () => {
  const add = (number: number) => (stored: unknown) => [...((stored as number[] | undefined) ?? []), number];
  const other = new DBManager();
  // Each change reads and writes in one read-write transaction, and IndexedDB runs such
  // transactions on the same table one after another. The order between the two managers is open,
  // hence the sorting below.
  await Promise.all([manager.changeItem('a', add(1)), other.changeItem('a', add(2)), manager.changeItem('a', add(3))]);
  expect((await manager.getItem<number[]>('a'))?.toSorted()).toEqual([1, 2, 3]);

  const read = vi.spyOn((await manager.open()).table('config'), 'get').mockRejectedValue(new Error('damaged'));
  await expect(manager.changeItem('a', add(4))).rejects.toThrow('damaged');
  read.mockRestore();
  expect(await manager.getItem('a')).toHaveLength(3);
});

test('a value that cannot be stored rejects', async () => {
  // A function cannot be cloned into the database. The write had started by then, so the error
  // reaches the caller and is not just logged.
  await expect(manager.setItem('a', () => {})).rejects.toMatchObject({ name: 'DataCloneError' });
});

test('a blocked database holds callers up once, and the write lands when the block ends', async () => {
  // This connection holds version 1 open, so the upgrade to 10 must wait until it is closed.
  const blocker = await openElsewhere(1, 'config');
  const { open } = indexedDB;
  const blocked = new Promise((resolve) => {
    vi.spyOn(indexedDB, 'open').mockImplementation(function (this: IDBFactory, ...args) {
      const request = open.apply(this, args);
      request.addEventListener('blocked', resolve);
      return request;
    });
  });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const calls = Promise.all([manager.setItem('a', 1), manager.getItem('a')]);
  // The clock may move only once the block is reported, because that is what shortens the limit
  // from 30,000 to 2,000 ms.
  await blocked;
  await vi.advanceTimersByTimeAsync(DATABASE_WAIT_LIMIT_MS);
  expect(await calls).toEqual([undefined, undefined]);
  // Both earlier operations are overdue, so this read returns at once. If it waited, the test
  // would hang, as nobody advances the clock here.
  expect(await manager.getItem('a')).toBeUndefined();

  vi.useRealTimers();
  blocker.close();
  // Reads give nothing until both overdue operations are done, so the result is polled.
  await expect.poll(() => manager.getItem('a')).toBe(1);
});

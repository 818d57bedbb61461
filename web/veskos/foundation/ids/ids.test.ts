import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { DeviceReportTag } from '../enums/reportTags';
import { logger } from '../logging/logger';
import { createPageStorage, type KeyValueStorage, pageStorage } from '../storage/pageStorage';
import { fnv1a32 } from './fnv1a32';
import { newTraceId, setIdWindowKind } from './pageIds';
import { randomUuid } from './random';
import { composeTraceId, EPOCH, SnowflakeTraceId } from './snowflakeTraceId';
import { createTagSequence } from './tagSequence';
import { U32IdGenerator } from './u32IdGenerator';

let storage: KeyValueStorage;

beforeEach(() => {
  storage = createPageStorage(() => undefined);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('fnv1a32 gives the published values', () => {
  expect(['', 'a', 'foobar'].map(fnv1a32)).toEqual([0x811c9dc5, 0xe40c292c, 0xbf9cf968]);
});

test('a page without a secure context still gets uuids', () => {
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  expect(randomUuid()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(randomUuid()).not.toBe(randomUuid());
});

describe('32-bit ids', () => {
  // The hash of "a" ends in 2220, so the worker key is 222031.
  const STATE = { uuid: 'a', rand2: 31, workerKey: 222_031, cycleId: 2, counter: 7 };
  const generatorWith = (changes: object) => {
    storage.setItem('vesko:u32-id-state', JSON.stringify({ ...STATE, ...changes }));
    return new U32IdGenerator({ storage });
  };

  test.each([
    [{}, 1_488_812_408],
    [{ workerKey: 5 }, 1_488_812_408],
    [{ counter: 400 }, 2_088_812_401],
  ])('the state %o gives %i', (changes, id) => {
    expect(generatorWith(changes).generate()).toBe(id);
  });

  test.each([
    [{ counter: 401 }, 'counter must be an integer between 0 and 400'],
    [{ cycleId: '1' }, 'cycleId must be an integer between 0 and 6'],
    [{ uuid: '' }, 'uuid is required'],
  ])('the state %o fails', (changes, message) => {
    expect(() => generatorWith(changes).generate()).toThrow(
      expect.objectContaining({ name: 'VeskoU32IdError', message }),
    );
  });

  test('no id repeats over page loads, although a used key is drawn again', () => {
    const draws = [31, 31, 32];
    const options = { storage, uuidFactory: () => 'a', randomInt: () => draws.shift() ?? 0 };
    const ids = Array.from({ length: 2801 }, () => new U32IdGenerator(options).generate());
    expect([new Set(ids).size, ids[0], ids.at(-1)]).toEqual([2801, 288_812_401, 288_812_801]);
    expect(new U32IdGenerator(options).getState().usedWorkerKeys).toEqual([222_031, 222_032]);
  });
});

test('trace ids keep rising through a full millisecond, a reload and a clock that is set back', () => {
  expect(composeTraceId(EPOCH + 1000, 5, 3)).toBe('4194324483');
  const now = EPOCH + 2 ** 40;
  const workerId = fnv1a32('a') % 1024;
  const generate = () => new SnowflakeTraceId({ storage, uuidFactory: () => 'a' }).generate();
  vi.useFakeTimers({ now });
  const ids = Array.from({ length: 4097 }, generate);
  expect([new Set(ids).size, ids.at(-1)]).toEqual([4097, composeTraceId(now + 1, workerId, 0)]);
  vi.setSystemTime(now - 3_600_000);
  expect(generate()).toBe(composeTraceId(now + 1, workerId, 1));
});

test.each(['{broken', 'null', '[]'])("the page's trace ids get over the stored text %s", (text) => {
  vi.spyOn(logger, 'error').mockImplementation(() => {});
  pageStorage.setItem('vesko:snowflake-trace-id-state', text);
  expect(BigInt(newTraceId())).toBeLessThan(BigInt(newTraceId()));
  expect(logger.error).toHaveBeenCalledOnce();
});

test("a second window does not draw from the main window's state", () => {
  newTraceId();
  const state = pageStorage.getItem('vesko:snowflake-trace-id-state');
  expect(state).toBeTruthy();
  setIdWindowKind('virtual-console');
  newTraceId();
  setIdWindowKind('');
  expect(pageStorage.getItem('vesko:snowflake-trace-id-state')).toBe(state);
});

describe('request counters', () => {
  const TAG = DeviceReportTag.sceneOnScreenDisplayTag;

  test('no two requests have the same number, stale answers are told, and a reload lowers nothing', () => {
    const counters = createTagSequence(storage);
    expect([counters.next(TAG), counters.next('663808'), counters.next(DeviceReportTag.layerCropTag)]).toEqual([
      1, 2, 3,
    ]);
    expect([1, 2, 3, 0, -1, undefined].filter((seq) => counters.isStale(TAG, seq))).toEqual([1]);
    for (const value of [9, 0, Number.NaN]) counters.set(TAG, value);
    expect([counters.current(TAG), createTagSequence(storage).next(TAG)]).toEqual([9, 10]);
  });

  test("another window's request neither repeats our number nor makes our reply stale", () => {
    const [ours, theirs] = [createTagSequence(storage), createTagSequence(storage)];
    expect([ours.next(TAG), theirs.next(TAG), ours.isStale(TAG, 1), ours.next(TAG)]).toEqual([1, 2, false, 3]);
  });

  test.each(['x', '-4', '1.5'])('the stored text %s counts as nothing', (text) => {
    storage.setItem('vesko:request-seq', text);
    expect(createTagSequence(storage).next(TAG)).toBe(1);
  });
});

import { beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../logging/logger';
import { StaticCache } from './staticCache';

beforeEach(() => {
  vi.spyOn(logger, 'warn').mockImplementation(() => {});
  vi.spyOn(logger, 'error').mockImplementation(() => {});
});

test('only another instance replaces the singleton, with a warning, and earlier views follow it', () => {
  const view = StaticCache.getInstance().create('ids');
  view.setItem('a', 1);
  StaticCache.setSharedInstance(undefined);
  StaticCache.setSharedInstance(StaticCache.getInstance());
  expect(StaticCache.getInstance().create('ids').getItem('a')).toBe(1);

  StaticCache.setSharedInstance(new StaticCache());
  expect(view.getItem('a')).toBeNull();
  expect(logger.warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('[StaticCache]'), {
    reason: 'cross-chunk-sync',
  });
});

test('the cache takes only safe integers as numbers, and a removal leaves the old record alone', () => {
  const view = StaticCache.getInstance().create('values');
  expect(view.removeItem('a')).toBeNull();
  for (const [key, value] of Object.entries({ a: 3.5, b: '3.5', c: 2 ** 53 - 1 })) view.setItem(key, value);
  const before = view.getAll();
  expect(view.removeItem('c')).toEqual({ a: 0, b: '3.5' });
  expect([before.c, view.getItem('c'), view.getItem('toString')]).toEqual([2 ** 53 - 1, undefined, undefined]);
  expect(logger.error).toHaveBeenCalledOnce();
  expect(() => StaticCache.getInstance().getItem('a')).toThrow('create()');
});

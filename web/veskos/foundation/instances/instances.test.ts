import { beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../logging/logger';
import { GlobalInstances } from './globalInstances';
import { IoC } from './ioc';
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

test('a required instance fails while it is missing, an optional one does not', () => {
  const instances = new GlobalInstances();
  expect(instances.getDeviceManager).toThrow('DeviceManager is not initialized.');
  expect([instances.getLoadingContext(), instances.getAllDiscoveredDevice()]).toEqual([undefined, []]);
  const decryptor = {};
  instances.setCustomDataDecryptor(decryptor);
  expect(instances.getCustomDataDecryptor()).toBe(decryptor);
  instances.setCustomDataDecryptor(undefined);
  expect(instances.getCustomDataDecryptor).toThrow('CustomDataDecryptor is not initialized.');
});

test('the container warns of a missing provider, not of an empty value', () => {
  const container = new IoC();
  container.registerValue('a.b', 1);
  container.override('a.b', 0);
  expect(container.resolve('a.b')).toBe(0);
  container.unregister('a.b');
  expect([container.has('a.b'), container.resolve('a.b')]).toEqual([false, undefined]);
  expect(logger.warn).toHaveBeenCalledExactlyOnceWith('[IoC] 未找到 provider', { providerKey: 'a.b' });
});

/*
 * Exercises the store against real folders, reopening it to see what reached the disk. Opening
 * replaces the shared store, so the tests keep references to earlier ones.
 */
import { rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { getStore, openStore } from './store';

test('a value that the disk does not take counts all the same, and is saved with the next one', async () => {
  const folder = join(makeFolder(), 'settings');
  // A file where the folder belongs makes the save fail.
  writeFileSync(folder, 'in the way');
  openStore(folder);
  getStore().set({ pageKey: 'key' });
  await getStore().finish();
  expect(getStore().get('pageKey')).toBe('key');

  rmSync(folder);
  getStore().set({ devices: [1] });
  // Set without waiting, while the first save is still running, so the save loop has to go round
  // again.
  getStore().set({ devices: [1, 2] });
  await getStore().finish();
  expect(statSync(join(folder, 'shell-store.json')).mode & 0o77).toBe(0);
  openStore(folder);
  expect([getStore().get('pageKey'), getStore().get('devices')]).toEqual(['key', [1, 2]]);
});

test('a second launch leaves the file of the first alone', async () => {
  const folder = makeFolder();
  openStore(folder);
  const first = getStore();
  openStore(folder);
  const second = getStore();
  first.set({ openingAddress: 'http://localhost:1' });
  await first.finish();
  // Both values are found anew at each start, so setting them writes nothing.
  second.set({ basePath: '/base', dataPath: '/data' });
  await second.finish();
  openStore(folder);
  expect(getStore().get('openingAddress')).toBe('http://localhost:1');
});

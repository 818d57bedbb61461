/*
 * Checks that settings kept in one shared map do not overwrite each other, whether they are
 * changed together or while a read fails.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { DBManager } from './dbManager';
import { getStoredSetting, mergeStoredSettings, setStoredSetting } from './storedSettings';

test('settings that are written at the same time all stay', async () => {
  // None of these is awaited, yet the reads below see them all, since reading waits for the last
  // change. The empty key stores nothing.
  void setStoredSetting('a', 1);
  void setStoredSetting('b', true);
  void setStoredSetting('', 'nowhere');
  void mergeStoredSettings({ a: 2, c: 'three' });
  expect(await Promise.all(['a', 'b', 'c', 'd', ''].map(getStoredSetting))).toEqual([
    2,
    true,
    'three',
    undefined,
    undefined,
  ]);
});

test('a setting that is changed while the others cannot be read does not wipe them out', async () => {
  await mergeStoredSettings({ theme: 3, folded: true });
  // A change reads the old map inside its own transaction and not through getItem, so this empty
  // answer cannot make it drop 'folded'.
  vi.spyOn(DBManager.getInstance(), 'getItem').mockResolvedValueOnce(undefined);
  await setStoredSetting('theme', 4);
  vi.restoreAllMocks();
  expect(await Promise.all(['theme', 'folded'].map(getStoredSetting))).toEqual([4, true]);
});

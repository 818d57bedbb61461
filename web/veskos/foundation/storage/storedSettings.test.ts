import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { getStoredSetting, mergeStoredSettings, setStoredSetting } from './storedSettings';

test('settings that are written at the same time all stay', async () => {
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

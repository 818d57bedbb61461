import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { getStore, openStore } from './store';

test('a value that the disk does not take counts all the same, and is saved with the next one', () => {
  const folder = join(makeFolder(), 'settings');
  openStore(folder);
  rmSync(folder, { recursive: true, force: true });
  writeFileSync(folder, 'in the way');
  getStore().set({ dataPath: '/data' });
  expect(getStore().get('dataPath')).toBe('/data');

  rmSync(folder);
  getStore().set({ basePath: '/base' });
  openStore(folder);
  expect([getStore().get('dataPath'), getStore().get('basePath')]).toEqual(['/data', '/base']);
});

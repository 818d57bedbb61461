/*
 * Checks that a kept state merges with the stored one on the first change and replaces it on later
 * ones. A Map stands in for the database, and each call of the local open function acts as a newly
 * loaded page.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createAtom } from '../stores/atom';
import { DBManager } from './dbManager';
import { keepOverReload } from './keepOverReload';

test('what is noted before the stored state was read joins it, and the next page finds both', async () => {
  const table = new Map<string, unknown>([['marks', new Set(['old'])]]);
  vi.spyOn(DBManager.prototype, 'getItem').mockImplementation(async (key) => table.get(key) as never);
  vi.spyOn(DBManager.prototype, 'setItem').mockImplementation(async (key, value) => void table.set(key, value));
  onTestFinished(() => void vi.restoreAllMocks());
  const open = () => {
    const marks = createAtom<ReadonlySet<string>>('marks', new Set());
    return { marks, read: keepOverReload('marks', marks, (stored, now) => new Set([...stored, ...now])) };
  };
  const first = open();
  first.marks.set(new Set(['new']));
  await expect.poll(() => table.get('marks')).toEqual(new Set(['old', 'new']));
  // The stored state is read once for a page, so 'old' is not joined in again and the state can
  // shrink.
  first.marks.set(new Set(['new']));
  await expect.poll(() => table.get('marks')).toEqual(new Set(['new']));
  const next = open();
  await next.read();
  expect(next.marks.get()).toEqual(new Set(['new']));
});

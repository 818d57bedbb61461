// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { logger } from '../logging/logger';
import { changeInBatch } from '../stores/changeBatch';
import { createPageStorage, pageStorage } from './pageStorage';

const refuse = (): never => {
  throw new Error('refused');
};

beforeEach(() => void vi.spyOn(logger, 'warn').mockImplementation(() => {}));

// In each case the value stays in the map of unsaved ones. The full storage still answers 'old',
// so the map must win over it, and a removal must be kept as null to hide that value.
test.each([
  ['missing', () => undefined],
  ['forbidden', refuse],
  ['full', () => ({ getItem: () => 'old', setItem: refuse, removeItem: refuse })],
])('memory stands in for a storage that is %s', (_, findStorage) => {
  const storage = createPageStorage(findStorage);
  expect(() => storage.getItem('a')).not.toThrow();
  storage.setItem('a', 'new');
  expect(storage.getItem('a')).toBe('new');
  storage.removeItem('a');
  expect(storage.getItem('a')).toBeNull();
});

test('values reach the local storage, and what another window writes is seen', () => {
  pageStorage.setItem('a', 'ours');
  expect(localStorage.getItem('a')).toBe('ours');
  localStorage.setItem('a', 'theirs');
  expect(pageStorage.getItem('a')).toBe('theirs');
});

test('what is written in a batch can be read at once, and reaches the local storage at its end', () => {
  localStorage.setItem('a', 'old');
  changeInBatch(() => {
    // Both writes change the same entry in memory. Saving takes the value that the entry has at
    // that time, so the browser gets 'last' and not 'first'.
    for (const value of ['first', 'last']) pageStorage.setItem('a', value);
    expect([pageStorage.getItem('a'), localStorage.getItem('a')]).toEqual(['last', 'old']);
  });
  localStorage.setItem('b', 'old');
  // Until the batch ends, the removal is only a null in memory, and the browser still has 'old'.
  changeInBatch(() => pageStorage.removeItem('b'));
  expect([localStorage.getItem('a'), localStorage.getItem('b')]).toEqual(['last', null]);
});

// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { createAtom } from './atom';
import { useAtomValue } from './useAtomValue';

// If zustand merged, `{ second: 2 }` would also keep `first`, and `[3]` after `[1, 2]` would
// become an object that still holds the 2.
test('a cell is replaced whole, never merged, and its views follow', () => {
  const atom = createAtom<object | undefined>('test', { first: 1 });
  const view = renderHook(() => useAtomValue(atom));
  for (const value of [{ second: 2 }, [1, 2], [3], undefined]) {
    act(() => atom.set(value));
    expect(view.result.current).toBe(value);
  }
});

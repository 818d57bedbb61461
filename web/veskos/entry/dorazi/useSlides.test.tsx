// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useSlides } from './useSlides';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const list = (...ids: number[]) => ids.map((id) => ({ id, address: `/${id}.png` }));

test('the pictures come round from the first one on, without the one that cannot be loaded', async () => {
  vi.useFakeTimers();
  const load = async (address: string) => {
    if (address === '/3.png') throw new Error('no picture');
  };
  const { result, rerender } = renderHook(({ pictures }) => useSlides(pictures, 2, 5, load), {
    initialProps: { pictures: list(1, 2, 3) },
  });
  const after = async (ms: number) => {
    await act(() => vi.advanceTimersByTimeAsync(ms));
    return result.current.current?.id;
  };
  expect(await after(0)).toBe(2);
  expect([await after(4999), await after(1), await after(5000)]).toEqual([2, 1, 2]);
  expect(result.current.previous?.id).toBe(1);

  // A picture that is on the screen stays for its time.
  rerender({ pictures: list(4, 2, 1) });
  expect([await after(0), await after(5000), await after(5000)]).toEqual([2, 1, 4]);
  rerender({ pictures: [] });
  expect(await after(0)).toBeUndefined();
});

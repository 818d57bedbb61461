// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useTapSequence } from './useTapSequence';

// A pause of exactly 1000 still counts, while 1001 starts again at one, so four taps on either
// side never make five. In the last row the fifth tap fires and clears the count; the four after
// it are too few.
test.for([
  [[0, 1000, 1000, 1000, 1000], 1],
  [[0, 1, 1, 1, 1001, 1, 1, 1], 0],
  [[0, 1, 1, 1, 1, 1, 1, 1, 1], 1],
] as const)('taps after the pauses %j reach the target %i times', ([pausesMs, times]) => {
  const onTargetReached = vi.fn();
  const { result } = renderHook(() => useTapSequence({ onTargetReached }));
  let nowMs = 5000;
  vi.spyOn(performance, 'now').mockImplementation(() => nowMs);
  for (const pauseMs of pausesMs) {
    nowMs += pauseMs;
    result.current();
  }
  expect(onTargetReached).toHaveBeenCalledTimes(times);
});

import { useRef } from 'react';

interface TapSequence {
  targetCount?: number;
  /** The longest pause between two taps, in milliseconds. */
  resetTimeWindow?: number;
  onTargetReached(): void;
}

/** Gives the handler for something that answers only to several quick taps, so that no stray touch sets it off. */
export function useTapSequence({ targetCount = 5, resetTimeWindow = 1000, onTargetReached }: TapSequence) {
  const taps = useRef({ count: 0, lastMs: 0 });
  return () => {
    const nowMs = performance.now();
    const count = nowMs - taps.current.lastMs > resetTimeWindow ? 1 : taps.current.count + 1;
    taps.current = { count: count < targetCount ? count : 0, lastMs: nowMs };
    if (count >= targetCount) onTargetReached();
  };
}

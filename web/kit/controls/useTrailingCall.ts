import { useEffect, useState } from 'react';

const waitingFlushes = new Set<() => void>();

/** Runs all waiting calls at once. Code that acts on what the operator has set calls this first. */
export function flushTrailingCalls(): void {
  for (const flush of [...waitingFlushes]) flush();
}

/**
 * Runs the last call of a burst once the burst is over. A call that still waits when the control goes away runs at
 * once: closing a panel must not lose the operator's last change.
 */
export function useTrailingCall(waitMs: number) {
  const [trailing] = useState(() => createTrailingCall(waitMs));
  useEffect(() => trailing.flush, [trailing]);
  return trailing;
}

function createTrailingCall(waitMs: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let waiting: (() => void) | undefined;

  function flush() {
    const call = waiting;
    clearTimeout(timer);
    waiting = undefined;
    waitingFlushes.delete(flush);
    call?.();
  }

  function schedule(call: () => void) {
    clearTimeout(timer);
    waiting = call;
    waitingFlushes.add(flush);
    timer = setTimeout(flush, waitMs);
  }

  return { schedule, flush };
}

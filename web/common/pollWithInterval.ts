const DEFAULT_MAX_TICKS = 30_000;

/** The error by which the function that polls says that it has found what it was waiting for. */
export const POLLING_DONE = new Error('There is nothing left to wait for.');

/**
 * Calls `poll` at each interval until it throws `POLLING_DONE`, but never more than `maxTicks` times. Any other failure
 * is the caller's to see, and does not end the wait.
 */
export function pollWithInterval(
  poll: () => unknown,
  intervalMs: number,
  maxTicks = DEFAULT_MAX_TICKS,
): ReturnType<typeof setInterval> {
  let ticks = 0;

  function handleFailure(error: unknown): void {
    if (error !== POLLING_DONE) throw error;
    clearInterval(timer);
  }

  const timer = setInterval(() => {
    ticks += 1;
    if (ticks > maxTicks) {
      clearInterval(timer);
      return;
    }
    try {
      const answer = poll();
      if (answer instanceof Promise) answer.catch(handleFailure);
    } catch (error) {
      handleFailure(error);
    }
  }, intervalMs);
  return timer;
}

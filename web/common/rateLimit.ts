/** The wait of senders that follow a slider or a drag, in milliseconds. */
export const COMMON_THROTTLE_INTERVAL = 100;

export interface RateLimited<Args extends unknown[]> {
  (...args: Args): void;
  /** Drops the call that is waiting. */
  cancel(): void;
  /** Runs the call that is waiting now. */
  flush(): void;
}

export interface RateLimitOptions {
  /** Whether the first call after a quiet time runs at once, as by default. */
  leading?: boolean;
}

/** Runs a function at most once in each interval. The last call within an interval is kept, and runs at its end. */
export function rateLimit<Args extends unknown[]>(
  run: (...args: Args) => unknown,
  waitMs = COMMON_THROTTLE_INTERVAL,
  { leading = true }: RateLimitOptions = {},
): RateLimited<Args> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let waiting: Args | undefined;

  function cancel() {
    clearTimeout(timer);
    timer = undefined;
    waiting = undefined;
  }

  function flush() {
    const args = waiting;
    cancel();
    if (!args) return;
    // Without a leading call it is the next call that starts an interval.
    if (leading) timer = setTimeout(flush, waitMs);
    run(...args);
  }

  function call(...args: Args) {
    waiting = args;
    if (timer !== undefined) return;
    if (leading) flush();
    else timer = setTimeout(flush, waitMs);
  }

  return Object.assign(call, { cancel, flush });
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 15_000;

/** Tries something again after a pause that doubles with every failure. */
export class Retry {
  private failures = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  later(attempt: () => unknown, longestPauseMs = LONGEST_PAUSE_MS): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(attempt, Math.min(FIRST_PAUSE_MS * 2 ** this.failures++, longestPauseMs));
  }

  /**
   * Makes the next pause short again. An attempt that is already planned still takes place, because there may be
   * another reason for it.
   */
  succeed(): void {
    this.failures = 0;
  }

  /**
   * Cancels the planned attempt and makes the next pause short again. This is for work that has succeeded or is no
   * longer wanted.
   */
  reset(): void {
    clearTimeout(this.timer);
    this.failures = 0;
  }
}

/** Makes an attempt again and again until it gives true, or until the function that this gives has ended it. */
export function retryUntilDone(attempt: (isWanted: () => boolean) => Promise<boolean>): () => void {
  const retry = new Retry();
  let isWanted = true;
  async function run(): Promise<void> {
    if (!(await attempt(() => isWanted)) && isWanted) retry.later(run);
  }
  void run();
  return () => {
    isWanted = false;
    retry.reset();
  };
}

/** Keeps a `Retry` for each of several things, such as devices, so that none calls off the attempt of another. */
export class Retries<Key = string> {
  private readonly byKey = new Map<Key, Retry>();

  of(key: Key): Retry {
    const retry = this.byKey.get(key) ?? new Retry();
    this.byKey.set(key, retry);
    return retry;
  }

  reset(): void {
    for (const retry of this.byKey.values()) retry.reset();
  }
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 15_000;

/** Tries something again after a pause that doubles with every failure. */
export class Retry {
  private failures = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  later(attempt: () => unknown): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(attempt, Math.min(FIRST_PAUSE_MS * 2 ** this.failures++, LONGEST_PAUSE_MS));
  }

  /** An attempt that is due for another reason still comes. */
  succeed(): void {
    this.failures = 0;
  }

  /** It has worked, or is no longer wanted. */
  reset(): void {
    clearTimeout(this.timer);
    this.failures = 0;
  }
}

export type CancelTimer = () => void;

/** Time as the shell sees it. Tests hand in a clock of their own. */
export interface Clock {
  now(): number;
  /** A background timer does not keep the process alive. */
  after(delayMs: number, action: () => void, options?: { background: boolean }): CancelTimer;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(delayMs, action, options) {
    const timer = setTimeout(action, delayMs);
    if (options?.background) timer.unref();
    return () => clearTimeout(timer);
  },
};

export const pause = (clock: Clock, delayMs: number) => new Promise<void>((resolve) => clock.after(delayMs, resolve));

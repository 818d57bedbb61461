/**
 * Gives the moment of a key press by the clock of the page, on which clicks have theirs. The worker tells it by the clock
 * of the system, which can be set back at any time.
 */
export const toPageTime = (pressedAtMs: number) => performance.now() - Math.max(0, Date.now() - pressedAtMs);

/** Gives a moment of the page by the clock of the system, for the worker. */
export const toSystemTime = (atMs: number) => Date.now() - (performance.now() - atMs);

import { vi } from 'vitest';

/** Lets all timers of this length in this process end after another one, until the test has restored its mocks. */
export function shortenWaits(fromMs: number, toMs: number): void {
  const start = globalThis.setTimeout;
  const startShorter = (act: () => void, ms?: number, ...rest: []) => start(act, ms === fromMs ? toMs : ms, ...rest);
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(startShorter as typeof setTimeout);
}

import { vi } from 'vitest';

/** Makes all timers of one length in this process end after another time, until the test has restored its mocks. */
export function shortenWaits(fromMs: number, toMs: number): void {
  const start = globalThis.setTimeout;
  const startShorter = (act: () => void, ms?: number, ...rest: []) => start(act, ms === fromMs ? toMs : ms, ...rest);
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(startShorter as typeof setTimeout);
}

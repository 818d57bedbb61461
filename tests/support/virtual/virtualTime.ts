// The clock of a test on which nothing happens by itself: time passes only when the test says so, and then at once.
import { vi } from 'vitest';
import { bindCause } from './causes';

const realSetImmediate = globalThis.setImmediate;

/** One turn of the real event loop. All that follows from promises has then happened. */
const settlePromises = () => new Promise<void>((resolve) => realSetImmediate(resolve));

/**
 * Puts every timer of this process on the virtual clock, for good. It goes on from one page to the next, since a page
 * notes moments that the next one must find in the past.
 */
export function startVirtualTime(): void {
  if (vi.isFakeTimers()) return;
  vi.useFakeTimers({
    now: Date.UTC(2030, 0, 1),
    toFake: [
      'setTimeout',
      'clearTimeout',
      'setInterval',
      'clearInterval',
      'setImmediate',
      'clearImmediate',
      'Date',
      'performance',
    ],
  });
  for (const name of ['setTimeout', 'setInterval', 'setImmediate'] as const) {
    const set = globalThis[name] as (act: () => void, ...rest: unknown[]) => unknown;
    Object.assign(globalThis, { [name]: (act: () => void, ...rest: unknown[]) => set(bindCause(act), ...rest) });
  }
}

async function runNextTimer(): Promise<void> {
  await settlePromises();
  if (vi.getTimerCount() > 0) vi.advanceTimersToNextTimer();
}

/** Lets this time pass. What each timer has started runs before the next one. */
export async function pass(ms: number): Promise<void> {
  let isOver = false;
  setTimeout(() => {
    isOver = true;
  }, ms);
  while (!isOver) await runNextTimer();
  await settlePromises();
}

/** Lets time pass until this holds. Fails when it does not within the limit. */
export async function passUntil(what: string, holds: () => boolean, limitMs = 20_000): Promise<void> {
  const endMs = performance.now() + limitMs;
  for (;;) {
    await settlePromises();
    if (holds()) return;
    if (performance.now() > endMs) throw new Error(`Not within ${limitMs} ms of virtual time: ${what}`);
    await runNextTimer();
  }
}

/** Lets time pass until this has come to its end. */
export async function runOut<Result>(work: Promise<Result>): Promise<Result> {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  work.then(end, end);
  await passUntil('it has ended', () => isOver, 120_000);
  return work;
}

/**
 * Makes the way of messages to another thread. They arrive in their order, which timers alone do not keep: what is set
 * while another timer runs comes later than what the test does by itself.
 */
export function createMessageWay<Message extends unknown[]>(receive: (...message: Message) => void) {
  const sent: (() => void)[] = [];
  return (...message: Message): void => {
    sent.push(bindCause(() => receive(...message)));
    setImmediate(() => sent.shift()?.());
  };
}

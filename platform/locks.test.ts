/*
 * Runs waitForLock and isLockHeld over real sockets, with several contenders inside one process.
 * Each contender from enter has its own abort signal, which serves both to give up waiting and to
 * release a held lock. A random key per test gives an address of its own, so no test meets the
 * holder of another.
 */
import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { isLockHeld, waitForLock } from './locks.mjs';

/** Waits for the lock as a process of its own would. */
function enter(key: string, onWaiting?: (serve: () => void) => void) {
  const leaving = new AbortController();
  onTestFinished(() => leaving.abort());
  const result = waitForLock(key, { signal: leaving.signal, onWaiting });
  const settled = vi.fn();
  result.then(settled, settled);
  return { result, settled, leave: () => leaving.abort() };
}

test('who waits is served by the holder or takes the lock after it; a mere question does neither', async () => {
  const key = randomUUID();
  expect(await isLockHeld(key)).toBe(false);
  const calls: (() => void)[] = [];
  const holder = enter(key, (serve) => calls.push(serve));
  const lock = await holder.result;
  expect(await isLockHeld(key)).toBe(true);
  // The question's connection counts as waiting until its close has reached the holder, hence the
  // poll.
  await expect.poll(() => lock?.isWanted()).toBe(false);
  expect(calls).toEqual([]);

  const [served, next] = [enter(key), enter(key)];
  await expect.poll(() => calls).toHaveLength(2);
  calls[0]?.();
  await expect.poll(() => [served, next].filter(({ settled }) => settled.mock.calls.length > 0)).toHaveLength(1);
  holder.leave();
  const results = await Promise.all([served.result, next.result]);
  expect(results.filter(Boolean)).toHaveLength(1);
});

test('of many that come and go at once, never two hold the lock, and each gets it', async () => {
  const key = randomUUID();
  let holders = 0;
  const most: number[] = [];
  const turns = Array.from({ length: 40 }, async () => {
    const { result, leave } = enter(key);
    await result;
    most.push(++holders);
    // Holding on for a turn of the event loop lets a second holder overlap, which would push a 2
    // into most.
    await new Promise(setImmediate);
    holders--;
    leave();
  });
  await Promise.all(turns);
  expect(most).toEqual(Array(40).fill(1));
});

test('who gives up waiting is not waited for', async () => {
  const key = randomUUID();
  const onWaiting = vi.fn();
  const lock = await enter(key, onWaiting).result;
  const other = enter(key);
  await expect.poll(() => onWaiting.mock.calls).toHaveLength(1);
  expect(lock?.isWanted()).toBe(true);
  other.leave();
  // Aborting destroys the waiting socket, and the delay with the same signal then rejects.
  await expect(other.result).rejects.toThrow();
  await expect.poll(() => lock?.isWanted()).toBe(false);
});

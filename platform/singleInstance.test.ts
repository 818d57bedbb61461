/*
 * Takes one lock twice within one process over a real local socket, under a random key.
 */
import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { isLockHeld, takeInstanceLock } from './singleInstance';

test('the holder of a lock learns of a second launch, but not of a mere question', async () => {
  const key = randomUUID();
  const onSecondLaunch = vi.fn();
  expect(await isLockHeld(key)).toBe(false);
  const release = await takeInstanceLock(key, onSecondLaunch);
  onTestFinished(() => release?.());

  expect(await isLockHeld(key)).toBe(true);
  expect(await takeInstanceLock(key, () => {})).toBeUndefined();
  // The second call returns once its words are sent, which may be before the holder reads them.
  await expect.poll(() => onSecondLaunch.mock.calls).toHaveLength(1);
});

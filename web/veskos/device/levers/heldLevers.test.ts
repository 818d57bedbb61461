/*
 * Checks that one accepted request is enough to free held levers.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { areLeversHeld, giveBackLevers, rememberHeldLevers } from './heldLevers';

test('levers are given back once, whichever code the desk has for that', async () => {
  const setBarState = vi.fn(async () => ({ code: 200, message: '', data: '' }));
  // As the check is over, the request goes out without the wait for its death.
  onTestFinished(giveBackLevers(undefined, rememberHeldLevers(), setBarState, true));
  await expect.poll(() => areLeversHeld()).toBe(false);
  expect(setBarState).toHaveBeenCalledTimes(1);
});

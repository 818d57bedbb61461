/*
 * Checks that `onQuitRequest` calls its listener even when the channel to the launcher is closed
 * beforehand, since no "disconnect" follows then.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { ownProcess, QUIT_SIGNALS } from './launcher';

test('a shell whose launcher has ended before it could hear of that quits', async () => {
  const connected = Object.getOwnPropertyDescriptor(process, 'connected');
  Object.defineProperty(process, 'connected', { value: false, configurable: true });
  const quit = vi.fn();
  onTestFinished(() => {
    Object.defineProperty(process, 'connected', connected ?? { value: undefined, configurable: true });
    for (const event of [...QUIT_SIGNALS, 'disconnect']) process.off(event, quit);
  });
  ownProcess.onQuitRequest(quit);
  // The listener is called through `setImmediate`, thus only after `onQuitRequest` has returned.
  await expect.poll(() => quit).toHaveBeenCalledTimes(1);
});

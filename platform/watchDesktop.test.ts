/*
 * Drives the watcher with a manual clock, scripted display readings and a made-up uptime, then
 * compares the full list of emitted events.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { display } from '../tests/support/FakePlatform';
import { ManualClock } from '../tests/support/ManualClock';
import type { PlatformEvents } from './index';
import { watchDesktop } from './watchDesktop';

test('displays that come and go and a sleep are noticed; a failed look changes nothing', async () => {
  const [clock, events] = [new ManualClock(), new EventEmitter<PlatformEvents>()];
  const emit = vi.spyOn(events, 'emit');
  const [one, two] = [[display('a')], [display('a'), display('b', 1920)]];
  // The looks give one display, two, a failure, then one again, so the removal is noticed only
  // after the failed look.
  const readDisplays = vi
    .fn(async () => one)
    .mockResolvedValueOnce(one)
    .mockResolvedValueOnce(two)
    .mockRejectedValueOnce(new Error());
  let sleptSeconds = 0;
  const desktop = await watchDesktop({
    clock,
    events,
    readDisplays,
    // Uptime follows the clock until 600 seconds are added, a jump that stands for a sleep.
    readUptimeSeconds: () => clock.now() / 1000 + sleptSeconds,
  });

  await clock.advance(2000);
  expect(desktop.getDisplays()).toEqual(two);
  await clock.advance(30_000);
  sleptSeconds = 600;
  await clock.advance(5000);
  expect(emit.mock.calls).toEqual([['display-added'], ['display-removed'], ['power', 'suspend'], ['power', 'resume']]);
});

/*
 * Drives the scheduler with fake loads that touch no device. The first test logs the order in
 * which loads start, the second ends each load by hand to see when those who wait are told.
 */
import { expect, test } from 'vitest';
import { DeviceDataLoadScheduler, type DeviceLoad } from './loadQueue';

test('devices that are needed first finish before others begin, which all give first what a show needs, and a foreground load waits for none', async () => {
  const order: string[] = [];
  const scheduler = new DeviceDataLoadScheduler(
    (sn, mode, isHalfway): DeviceLoad => ({
      mode,
      cancel() {},
      async run() {
        order.push(`${sn} ${isHalfway ? 'rest' : mode === 'foreground' ? 'all' : 'show'}`);
        await new Promise((resolve) => setTimeout(resolve, 5));
        return isHalfway || mode === 'foreground' ? 'ready' : 'halfway';
      },
    }),
    () => new Set(['D']),
  );
  const background = ['A', 'B', 'C', 'D', 'F'].map((sn) => scheduler.request(sn, 'background'));
  const entered = scheduler.request('E', 'foreground');
  expect(await Promise.all([...background, entered])).toEqual(Array(6).fill(true));
  // A and B start at once, because D is not yet asked for. E is in the foreground and needs no
  // free background place. Then D goes first, and its rest (turn 1) still comes before F (turn 2).
  expect(order.slice(0, 7)).toEqual(['A show', 'B show', 'E all', 'D show', 'C show', 'D rest', 'F show']);
  expect(order.slice(7).sort()).toEqual(['A rest', 'B rest', 'C rest', 'F rest']);
});

test('who waits for a load that makes way for another waits for that one, unless the device is given up', async () => {
  const ends: (() => void)[] = [];
  const scheduler = new DeviceDataLoadScheduler(
    (_, mode): DeviceLoad => {
      let isCancelled = false;
      return {
        mode,
        cancel() {
          isCancelled = true;
        },
        async run() {
          await new Promise<void>((end) => ends.push(end));
          // A stopped load ends as refused, which would tell its waiters false if it had not been
          // marked as replaced.
          return isCancelled ? 'refused' : 'ready';
        },
      };
    },
    () => new Set(),
  );
  const settled: (readonly [string, boolean])[] = [];
  const request = (name: string) =>
    scheduler.request('A', 'foreground').then((isReady) => settled.push([name, isReady]));

  const first = request('first');
  scheduler.makeWay('A');
  // The first load still runs, so this request stays pending, and the waiter of the first joins it
  // when that load ends.
  const second = request('second');
  ends[0]?.();
  await expect.poll(() => ends).toHaveLength(2);
  expect(settled).toEqual([]);
  ends[1]?.();
  await Promise.all([first, second]);
  expect(settled.toSorted()).toEqual([
    ['first', true],
    ['second', true],
  ]);

  const third = request('third');
  scheduler.makeWay('A');
  // Giving up outweighs making way, so no fourth load starts.
  scheduler.cancel('A');
  ends[2]?.();
  await third;
  expect(settled.at(-1)).toEqual(['third', false]);
  expect(ends).toHaveLength(3);
});

import { expect, test } from 'vitest';
import { DeviceDataLoadScheduler, type DeviceLoad } from './loadQueue';

test('all devices give first what a show needs, those in use before the others, and a foreground load waits for none', async () => {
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
  const background = ['A', 'B', 'C', 'D'].map((sn) => scheduler.request(sn, 'background'));
  const entered = scheduler.request('E', 'foreground');
  expect(await Promise.all([...background, entered])).toEqual(Array(5).fill(true));
  expect(order.slice(0, 5)).toEqual(['A show', 'B show', 'E all', 'D show', 'C show']);
  expect(order.slice(5).sort()).toEqual(['A rest', 'B rest', 'C rest', 'D rest']);
});

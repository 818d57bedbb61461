import { expect, test } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import { showDevice } from './showDevice';

const [A, B] = ['SIM30006A', 'SIM30006B'];

test('the operator hears of a device that refuses to be occupied, unless another one is on display by then', async () => {
  const { service, toasts } = await startLivePage();
  service.cause(A, 'otherController', { holdsDevice: 1 });
  await showDevice(A);
  expect(toasts).toEqual([expect.stringMatching('^Stage left: ')]);
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint: 'POST node/lock', sn: A, times: 1 });
  await Promise.all([showDevice(A), showDevice(B)]);
  expect(toasts).toHaveLength(1);
});

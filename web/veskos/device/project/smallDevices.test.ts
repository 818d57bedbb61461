import { expect, test, vi } from 'vitest';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { handleMiniDeviceOnlineOffline, refreshSmallDevicePcBindings } from './smallDevices';

vi.mock('../../foundation/logging/logger');

test('a small device that cannot be handled does not hold up the next', async () => {
  const entry = (SN: string, modelId = ModelId.OrlanMini) => ({ SN, modelId });
  const handle = vi.fn(async ({ SN }: { SN?: string }) => {
    if (SN === 'A') throw new Error('gone');
  });
  await handleMiniDeviceOnlineOffline([entry('A'), entry('B', ModelId.Fyrn3), entry(''), entry('C')], handle);
  expect(handle.mock.calls.map(([{ SN }]) => SN)).toEqual(['A', 'C']);
  expect(logger.error).toHaveBeenCalledExactlyOnceWith(expect.any(String), { sn: 'A' }, expect.any(Error));
});

test('a device whose bindings are being read is not asked twice, and a failure ends no other', async () => {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'PC' });
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const refresh = vi.fn(async ({ sn }: { sn?: string }) => {
    await answered;
    if (sn === 'A') throw new Error('refused');
  });
  const devices = [{ sn: 'A' }, { sn: 'B' }, {}];
  const both = [refreshSmallDevicePcBindings(devices, refresh), refreshSmallDevicePcBindings(devices, refresh)];
  answer();
  await Promise.all(both);
  expect(refresh).toHaveBeenCalledTimes(2);
  await refreshSmallDevicePcBindings(devices, refresh);
  expect(refresh).toHaveBeenCalledTimes(4);

  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'web' });
  await refreshSmallDevicePcBindings(devices, refresh);
  expect(refresh).toHaveBeenCalledTimes(4);
});

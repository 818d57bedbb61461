/*
 * Checks that the result of a self-check is read only after the device has been busy and is free
 * again. The two reports are placed before, around and after the answer to the command. The
 * endpoints and the login are replaced, while the real device manager takes the reports that the
 * code under test follows.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getNodeSelfcheck, postNodeSelfcheck } from '../../../api/endpoints/nodeSettings';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceBusinessState, DeviceOnlineState } from '../../../foundation/enums/device';
import { SelfCheckType } from '../../../foundation/enums/diagnostics';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { checkDevice } from './deviceTasks';

vi.mock(import('../../../api/endpoints/nodeSettings'), async (load) => ({
  ...(await load()),
  postNodeSelfcheck: vi.fn(),
  getNodeSelfcheck: vi.fn(),
}));
vi.mock(import('../../../device/core/accessToken'), async (load) => ({
  ...(await load()),
  // A login comes before the command, and must not send a request of its own here.
  getDeviceToken: async () => '',
}));

const { deviceSelfChecking: checking, businessFree: free } = DeviceBusinessState;
const taken = { code: 0, message: '', data: null };
const found = { ...taken, data: { checkType: SelfCheckType.selfCheck, modelId: 0, parts: [] } };

const report = (status: DeviceBusinessState) =>
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.baseInfo, {
    sn: 'A',
    online: DeviceOnlineState.online,
    status,
  } as DeviceRecord);

beforeEach(() => {
  vi.mocked(postNodeSelfcheck).mockClear();
  vi.mocked(getNodeSelfcheck).mockClear();
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  // The device has to start out free, or the wait would count it as already busy.
  report(free);
  vi.mocked(getNodeSelfcheck).mockResolvedValue(found);
});

test.each([
  ['before the answer', [checking, free], []],
  ['around the answer', [checking], [free]],
  ['after the answer', [], [checking, free]],
])('the result of a self-check is read when it runs %s', async (_, before, after) => {
  // Reports made here come before the command has been answered, so the device must already be
  // watched by then.
  vi.mocked(postNodeSelfcheck).mockImplementation(async () => {
    before.forEach(report);
    return taken;
  });
  const result = checkDevice({ sn: 'A', nodeId: 1 });
  await expect.poll(() => postNodeSelfcheck).toHaveBeenCalled();
  for (const status of after) {
    await new Promise((resolve) => setTimeout(resolve, 10));
    // That the device is still free after the answer, as in the third case, does not mean that its
    // check is over.
    expect(getNodeSelfcheck).not.toHaveBeenCalled();
    report(status);
  }
  expect(await result).toEqual(found);
});

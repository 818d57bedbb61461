import { expect, test } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { getDeviceToken } from '../../../device/core/accessToken';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import { buildVersionPatch, normalizeFirmwareVersion, refreshMaintainVersionShared } from './maintainVersion';

const OUTSIDE = 'SIM30006M';
const waiting = { waitInFlight: true };

test('a version is a text other than 0', () => {
  expect([undefined, null, '  ', ' 0 ', 0, ' V1.2 ', 12].map(normalizeFirmwareVersion)).toEqual([
    ...Array(5).fill(undefined),
    'V1.2',
    '12',
  ]);
});

test('what a device says of itself comes before what was listed, and without a version there is no patch', () => {
  const device = { version: 'V1', dataVersion: 'D1', status: DeviceBusinessState.businessFree };
  const parts = [{ slotId: 1, modelId: 2, version: 'V3' }];
  expect(buildVersionPatch(device, 7, { version: ' 0 ', database: { version: 'D2' } }, parts)).toEqual({
    version: 'V1',
    dataVersion: 'D2',
    status: 1,
    nodeId: 7,
    online: 1,
    subcards: parts,
  });
  expect(buildVersionPatch({ ...device, version: '' }, 7)).toBeUndefined();
});

test('a device outside the project is asked once for all who wait, and only after a login', async () => {
  const { service } = await startLivePage();
  const device = readDeviceBaseInfo(OUTSIDE) as DeviceRecord;
  expect(await refreshMaintainVersionShared(device, waiting)).toBe(false);

  await getDeviceToken(device);
  service.cause(OUTSIDE, 'description', { version: 'V7.0' });
  const [first, second] = [1, 2].map(() => refreshMaintainVersionShared(device, waiting));
  expect(second).toBe(first);
  expect(await first).toBe(true);
  expect(readDeviceBaseInfo(OUTSIDE)?.version).toBe('V7.0');
  const { subcards = [] } = useDeviceMaintainStore.getState().maintainDisplayPatch[OUTSIDE] ?? {};
  expect(new Set(subcards.map(({ version }) => version))).toEqual(new Set(['V7.0']));
  expect(refreshMaintainVersionShared(device, waiting)).not.toBe(first);
});

test('an old version does not come back when the device did not answer', async () => {
  const { service } = await startLivePage();
  const old = readDeviceBaseInfo(OUTSIDE) as DeviceRecord;
  await getDeviceToken(old);
  deviceManager.changeDeviceSection(OUTSIDE, DeviceStoreKey.baseInfo, (now) => now && { ...now, version: 'V8.0' });
  service.faults.add({ kind: 'refusal', endpoint: 'GET node/summary', code: 77, times: 1 });
  expect(await refreshMaintainVersionShared(old)).toBe(true);
  expect(readDeviceBaseInfo(OUTSIDE)?.version).toBe('V8.0');
});

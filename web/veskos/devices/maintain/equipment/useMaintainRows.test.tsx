import '../../../../../tests/support/drawnInProcess';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { setMaintainDisplayPatch } from '../../../api/stores/deviceMaintain';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { useMaintainRows } from './useMaintainRows';

const A = 'SIM30006A';

afterEach(cleanup);

test('the cards of a device get their names as soon as its description is there', async () => {
  await startLiveConsole();
  const description = readDeviceXml(A);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, undefined);
  const { result } = renderHook(useMaintainRows);
  const listUnnamed = () =>
    result.current.filter(({ sn, isSubCard, deviceName }) => sn === A && isSubCard && deviceName?.includes('subcard-'));
  await expect.poll(() => listUnnamed().length).toBeGreaterThan(0);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, description);
  await expect.poll(listUnnamed).toEqual([]);
});

test('the cards of a device that has joined the project show their own versions', async () => {
  const { device } = await startLiveConsole();
  const subcards = device(A).subcardList.map(({ slotId, modelId }) => ({ slotId, modelId, version: 'V0.1' }));
  setMaintainDisplayPatch(A, { subcards });
  const { result } = renderHook(useMaintainRows);
  const versions = () => result.current.filter(({ sn, isSubCard }) => sn === A && isSubCard).map((row) => row.version);
  await expect.poll(() => versions().length).toBeGreaterThan(0);
  expect(versions()).not.toContain('V0.1');
});

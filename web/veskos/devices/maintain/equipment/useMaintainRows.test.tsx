import '../../../../../tests/support/drawnInProcess';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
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

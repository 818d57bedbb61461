import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { useMaintainRows } from './useMaintainRows';

// The page's requests need the network of the test process, which a whole simulated browser would replace.
vi.hoisted(async () => {
  const { Window } = await import('happy-dom');
  const window = new Window();
  const names = ['document', 'Element', 'HTMLElement', 'SVGElement', 'Node', 'ShadowRoot', 'getComputedStyle'] as const;
  Object.assign(globalThis, Object.fromEntries(names.map((name) => [name, window[name]])), { window });
});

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

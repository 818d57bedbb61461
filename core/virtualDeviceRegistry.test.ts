import { afterEach, expect, test } from 'vitest';
import {
  clearVirtualDevices,
  getLaunchedVirtualDevices,
  mergeRendererVirtualDevices,
  registerLaunchedVirtualDevice,
} from './virtualDeviceRegistry';

afterEach(clearVirtualDevices);

test('a page updates the connection of a launched device unless its entry is older, and never the process', () => {
  registerLaunchedVirtualDevice({ sn: 'VD1', childPid: 7, port: 1, connectUrl: 'http://a' }, 5);
  mergeRendererVirtualDevices([{ sn: 'VD1', timeNow: 20, port: 2, connectUrl: 'http://b', childPid: 1 }, { ip: 'x' }]);
  mergeRendererVirtualDevices([{ sn: 'VD1', timeNow: 10, port: 3, connectUrl: 'http://c', deviceName: 'New' }]);
  mergeRendererVirtualDevices('no list');
  expect(getLaunchedVirtualDevices()).toEqual([
    expect.objectContaining({ port: 2, connectUrl: 'http://b', childPid: 7, launchedAt: 5, deviceName: 'New' }),
  ]);
});

test.for(['a b', '../x', 'a'.repeat(129), ''])('the serial number "%s" is refused', (sn) => {
  expect(registerLaunchedVirtualDevice({ sn })).toEqual([]);
});

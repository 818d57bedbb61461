import { expect, test } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { deviceManager } from './DeviceManager';
import { composeDeviceKey, getDeviceStoreItemsWithSn, splitDeviceKey } from './deviceItems';

test('a key keeps its device, and only a whole one can be taken apart', () => {
  expect(splitDeviceKey(composeDeviceKey({ sn: 'SIM_1', key: 7 }))).toEqual({ sn: 'SIM_1', key: '7' });
  const separator = composeDeviceKey({ sn: '', key: '' });
  expect(['SIM', `SIM${separator}`, `${separator}7`, ''].map(splitDeviceKey)).toEqual(Array(4).fill(undefined));
});

test('the entries of a list get the serial number that they lack', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  deviceManager.changeDeviceSection('A', DeviceStoreKey.fiberList, () => [{ id: 1 }, { id: 2, sn: 'B' }]);
  expect(getDeviceStoreItemsWithSn('A', DeviceStoreKey.fiberList)).toEqual([
    { id: 1, sn: 'A' },
    { id: 2, sn: 'B' },
  ]);
  expect(getDeviceStoreItemsWithSn('A', DeviceStoreKey.cabinetList)).toEqual({ bcpList: [], rcfgxList: [] });
});

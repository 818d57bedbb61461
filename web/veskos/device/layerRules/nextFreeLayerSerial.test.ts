/*
 * Checks the search for the lowest free number against a real device store, because
 * nextFreeLayerSerial takes only names and reads the layers itself.
 */
import { expect, test } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { deviceManager } from '../core/DeviceManager';
import { nextFreeLayerSerial } from './nextFreeLayerSerial';

test.each([
  [[], 1],
  [[4, 1, 2], 3],
  [[3, 2], 1],
  [[2, 1, 1], 3],
])('after the numbers %j comes %i', (serials, free) => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  // The two extra layers hold the expected number but must not count. If they did, [4, 1, 2] would
  // give 5 instead of 3.
  const layers = [
    ...serials.map((serial) => ({ serial, enable: 1, layerIdObj: { screenGuid: 'S' } })),
    { serial: free, enable: 0, layerIdObj: { screenGuid: 'S' } },
    { serial: free, enable: 1, layerIdObj: { screenGuid: 'other' } },
  ];
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.layerList, layers as unknown as LayerRecord[]);
  expect(nextFreeLayerSerial('A', 'S')).toBe(free);
});

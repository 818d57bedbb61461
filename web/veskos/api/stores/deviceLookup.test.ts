/*
 * Checks the order of interfaces, the trace of operations and the lookup of the beacon feature.
 * The sort works on plain lists, while the other two go through shared state: the module's map of
 * starts and the global device manager.
 */
import { expect, test, vi } from 'vitest';
import { DeviceXmlConsumeReader } from '../../device/utils/xml/readers';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { logger } from '../../foundation/logging/logger';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import {
  clearOperationTrace,
  endOperationTrace,
  isDeviceBeaconSupported,
  sortInterfacesBySavedOrder,
  startOperationTrace,
} from './deviceLookup';

test('interfaces with a saved place come first, and the given list stays as it is', () => {
  // The index serves as the connector, so 7 is at connector 0 and 9 at connector 4.
  const interfaces = [7, 3, 5, 'abc', 9].map((interfaceId, connectorId) => ({
    interfaceId,
    interfaceIdObj: { slotId: 1, connectorId },
  }));
  const sorted = sortInterfacesBySavedOrder(interfaces, [
    { slot: 1, connector: 2, order: 1 },
    { slot: 1, connector: 4, order: 0 },
  ]);
  // Connector 4 has order 0 and connector 2 order 1, which puts 9 before 5. The rest follow by id,
  // where 'abc' is no number and counts as 0.
  expect(sorted.map(({ interfaceId }) => interfaceId)).toEqual([9, 5, 'abc', 3, 7]);
  expect(interfaces[0]?.interfaceId).toBe(7);
  expect(sorted.every((item) => interfaces.includes(item))).toBe(true);
  expect(sortInterfacesBySavedOrder(interfaces, [])).toBe(interfaces);
});

test('an operation ends once for each device, and not after it was given up', () => {
  for (const sn of ['A', 'B']) startOperationTrace('import', sn);
  clearOperationTrace('import', 'B');
  // The spy comes after the starts, so their log entries are not among the calls.
  const info = vi.spyOn(logger, 'info');
  // The first end of A deletes its start, so the second finds none and logs nothing. The start of
  // B was cleared before.
  for (const sn of ['A', 'A', 'B']) endOperationTrace('import', sn);
  expect(info.mock.calls).toMatchObject([['[operationTrace] ended', { sn: 'A' }]]);
  info.mockRestore();
});

test.for([
  [{ DeviceBeacon: { Support: 1 } }, true],
  [{ Features: { DeviceBeacon: { Support: 1 } } }, true],
  [{ DeviceBeacon: { Support: 0 } }, false],
  [{}, false],
  [undefined, false],
] as const)('the feature data %j supports the beacon: %s', ([data, isSupported]) => {
  // A new manager for each row keeps the description of the row before from being found under the
  // same serial number.
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  manager.registerDevice('A');
  const description = new DeviceXmlConsumeReader({ 'deviceconfig/device/feature.xml': { Device: data } });
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.xml, description);
  expect(isDeviceBeaconSupported('A')).toBe(isSupported);
});

/*
 * Tests the device manager with a fresh instance each time, so no devices, subscriptions or
 * remembered MAC addresses carry over. Values mostly go in through `write` and come out through
 * the `heard` list of `listen`, which may subscribe before `register` adds the device.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { DeviceRecord } from '../types/device';
import { DeviceManagerBase, DeviceStoreKey } from './deviceStores';

vi.mock('../logging/logger');

const { baseInfo, clockDiff, dataLoadList, layerList } = DeviceStoreKey;

let manager: DeviceManagerBase;
beforeEach(() => {
  manager = new DeviceManagerBase();
});

const register = (...snList: string[]) => {
  for (const sn of snList) manager.registerDevice(sn);
};
const write = (sn: string, value: number) => manager.updateDeviceStoreByKey(sn, clockDiff, value);

/**
 * The default id is made anew on each call, so listeners replace each other only when a test
 * passes the same id.
 */
function listen(key: DeviceStoreKey, snList: string[], id: string | symbol = Symbol()) {
  const heard: unknown[][] = [];
  const stop = manager.subscribeToDeviceStores(key, snList, (...change) => heard.push(change), id);
  return { heard, stop };
}

test('only registered devices hold data, each its own', () => {
  expect(write('A', 1)).toBeUndefined();
  register('A', 'B');
  manager.updateDeviceStoreByKeys(clockDiff, [{ data: 1 }, { sn: 'A', data: 2 }, { sn: 'C', data: 3 }]);
  // Registering "A" again must keep its store, or the 2 written above would be lost.
  register('A');

  expect(manager.getDeviceListStoreByKey(['C', 'A', 'B'], clockDiff)).toEqual([
    { sn: 'C' },
    { sn: 'A', data: 2 },
    { sn: 'B' },
  ]);
  expect(manager.getDeviceStoreByKey('A', layerList)).toEqual([]);
  expect(manager.getDeviceStoreByKey('A', layerList)).not.toBe(manager.getDeviceStoreByKey('B', layerList));
});

test('listeners hear of each real change of the device list, also when one leaves meanwhile', () => {
  const lists: string[][] = [];
  // This listener leaves while the list is being told. Leaving makes a new array, so the running
  // loop still reaches the listener after it.
  const leave = manager.addDeviceSnListener(() => leave());
  const stop = manager.addDeviceSnListener((snList) => lists.push(snList));
  register('A', 'A', 'B');
  manager.removeDevice('C');
  manager.removeDevice('A');
  stop();
  register('D');
  expect(lists).toEqual([['A'], ['A', 'B'], ['B']]);
});

describe('a subscriber', () => {
  test('waits for its device, and hears of new values of its own section only', () => {
    const { heard } = listen(layerList, ['A']);
    register('A', 'B');
    const layers: never[] = [];
    // Only the first write is heard: it replaces the default list with another object, the second
    // passes the same object, and the third belongs to "B".
    for (const sn of ['A', 'A', 'B']) manager.updateDeviceStoreByKey(sn, layerList, layers);
    write('A', 1);
    expect(heard).toEqual([['A', []]]);

    manager.removeStore('A');
    expect([heard.slice(1), manager.hasDevice('A')]).toEqual([[['A', undefined]], true]);
  });

  test('is replaced by one with the same id, and can be ended alone or with all', () => {
    register('A');
    // The second subscription takes over the id "id", so the first hears nothing. The second hears
    // 1, and the third hears 1 and 2.
    const [replaced, kept, other] = [
      listen(clockDiff, ['A'], 'id'),
      listen(clockDiff, ['A'], 'id'),
      listen(clockDiff, ['A']),
    ];
    write('A', 1);
    kept.stop();
    write('A', 2);
    manager.clearAllSubscriptions();
    write('A', 3);
    expect([replaced, kept, other].map(({ heard }) => heard.length)).toEqual([0, 1, 2]);
  });

  test('goes with its device, but not with one whose serial number begins alike', () => {
    const { heard } = listen(clockDiff, ['A', 'A_1']);
    register('A_1', 'A');
    manager.removeDevice('A');
    // The returning device gets a new store, but its old subscription has ended, so the 1 goes
    // unheard.
    register('A');
    write('A', 1);
    write('A_1', 2);
    expect(heard).toEqual([['A_1', 2]]);
  });

  test('is told once, and of the newest value, when an earlier subscriber writes too', () => {
    register('A');
    const correct = () => {
      write('A', 100);
      manager.updateDeviceStoreByDataLoadList('A', clockDiff);
    };
    // Writing 1 calls `correct`, whose write of 100 starts a nested round. That round calls
    // `correct` again, where 100 is no change, and then tells `clock`. Back in the outer round,
    // `clock` has already seen 100 and is skipped.
    manager.subscribeToDeviceStores(clockDiff, ['A'], correct, 'first');
    const [clock, loaded] = [listen(clockDiff, ['A']), listen(dataLoadList, ['A'])];
    write('A', 1);
    expect([clock.heard, loaded.heard]).toEqual([[['A', 100]], [['A', [clockDiff]]]]);
  });
});

test('a device is found by the end of any of its MAC addresses, until that is forgotten', () => {
  const add = (sn: string, ...macs: (string | undefined)[]) => {
    register(sn);
    const infos = macs.map((mac) => ({ mac }));
    manager.updateDeviceStoreByKey(sn, baseInfo, { sn, ethernet: { ethernet: { infos } } } as DeviceRecord);
  };
  const find = (suffix: string) => manager.getDeviceStoreByKeyOfMAC(suffix, baseInfo);
  register('unloaded');
  add('A', undefined, '00:11:22:aa:bb:cc');
  add('B', '00:11:33:AA:BB:CC');
  // "A" and "B" both match, and the one registered first wins. A suffix must have exactly three
  // groups, so "bb:cc" finds nothing.
  expect([find('AA:BB:CC')?.sn, find('bb:cc'), find('')]).toEqual(['A', null, null]);

  manager.removeDevice('A', 'aa:bb:cc');
  expect(find('AA:BB:CC')?.sn).toBe('B');

  // Without a MAC address the remembered entry still names "B", so the lookup has to check it
  // against the stores before using it.
  manager.removeDevice('B');
  expect(find('AA:BB:CC')).toBeNull();
  add('C', '00:11:44:AA:BB:CC');
  expect(find('AA:BB:CC')?.sn).toBe('C');
});

// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { GlobalInstances } from '../instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from './deviceStores';
import { readDeviceLayerList, readDeviceSnapshot } from './readDeviceSections';
import { useDeviceSection } from './useDeviceSection';

// Vitest hoists this call above the imports, so modules that load the logger get automatic mocks
// in its place.
vi.mock('../logging/logger');

const { clockDiff, layerList } = DeviceStoreKey;

/**
 * Puts a new, empty manager into the global instance. The hook looks the manager up while it
 * renders, so this has to run before `renderHook`.
 */
function installManager() {
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  return manager;
}

test('before start-up there is no data, and no failure', () => {
  GlobalInstances.getInstance().setDeviceManager(undefined);
  expect(readDeviceSnapshot('A')).toMatchObject({ baseInfo: undefined, layerList: [], dataLoadList: [] });
  // `toBe` compares identity: both reads must give the one shared empty list, as a new `[]` per
  // call would look like a change.
  expect(readDeviceLayerList('A')).toBe(readDeviceLayerList('A'));
});

test('a view is drawn again for its own section of its own device only', () => {
  const manager = installManager();
  for (const sn of ['A', 'B']) manager.registerDevice(sn);
  const drawn: unknown[] = [];
  const view = renderHook((sn) => drawn.push(useDeviceSection(sn, clockDiff)), { initialProps: 'A' });
  const write = (sn: string, value: number) => act(() => void manager.updateDeviceStoreByKey(sn, clockDiff, value));

  write('A', 1);
  write('A', 1);
  write('B', 2);
  act(() => void manager.updateDeviceStoreByKey('A', layerList, []));
  view.rerender('B');
  write('A', 3);
  write('B', 4);
  // The first render gives undefined, as no clock difference is stored yet, and the first write
  // gives 1. The repeated 1, the write to B and the layer list add nothing. Switching to B gives
  // its stored 2, then A's 3 is ignored and B's 4 is drawn.
  expect(drawn).toEqual([undefined, 1, 2, 4]);
});

test('a view follows a device that comes, goes and comes back', () => {
  const manager = installManager();
  const view = renderHook(() => useDeviceSection('A', layerList));
  act(() => manager.registerDevice('A'));
  expect(view.result.current).toEqual([]);
  act(() => manager.removeDevice('A'));
  expect(view.result.current).toBeUndefined();

  // The list is empty like the one a new device starts with, so only the identity check below can
  // show that this very array was stored.
  const layers: never[] = [];
  act(() => manager.registerDevice('A'));
  act(() => void manager.updateDeviceStoreByKey('A', layerList, layers));
  expect(view.result.current).toBe(layers);
});

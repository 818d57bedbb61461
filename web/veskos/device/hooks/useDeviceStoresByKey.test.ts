// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import { useDeviceStoresByKey } from './useDeviceStoresByKey';

vi.mock('../../foundation/logging/logger');

const { clockDiff, layerList } = DeviceStoreKey;

it('follows devices as they come and go, and renews only the entry that has changed', () => {
  const manager = new DeviceManagerBase();
  // The manager has to be in place before the hook is drawn, because the hook takes hold of it
  // then.
  GlobalInstances.getInstance().setDeviceManager(manager);
  manager.registerDevice('A');
  manager.updateDeviceStoreByKey('A', clockDiff, 0);
  // The frozen, unsorted list proves that the hook sorts a copy. The selector builds a new object
  // at each call, so an unneeded call would break the identity checks below.
  const { result, rerender } = renderHook(
    (snList) => useDeviceStoresByKey(snList, clockDiff, (diff) => ({ diff }))[0],
    { initialProps: Object.freeze(['B', 'A']) },
  );
  const first = result.current;
  expect(first).toEqual([{ sn: 'A', data: { diff: 0 } }, { sn: 'B' }]);

  // Neither another section's change nor the same serial numbers in a new order may renew the
  // entries.
  act(() => void manager.updateDeviceStoreByKey('A', layerList, []));
  rerender(['A', 'B']);
  expect(result.current).toBe(first);

  // B was watched before it was registered, and its first value still arrives.
  act(() => {
    manager.registerDevice('B');
    manager.updateDeviceStoreByKey('B', clockDiff, 5);
  });
  expect(result.current[0]).toBe(first[0]);
  expect(result.current[1]?.data).toEqual({ diff: 5 });

  act(() => manager.removeDevice('A'));
  expect(result.current[0]).toEqual({ sn: 'A' });
});

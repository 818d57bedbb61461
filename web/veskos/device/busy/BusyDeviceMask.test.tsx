// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { DeviceRecord } from '../../foundation/types/device';
import { useScreenStore } from '../../screens/stores/screenStore';
import { BusyDeviceMask } from './BusyDeviceMask';

vi.mock('../../foundation/logging/logger');

const { underUpgrade, businessFree } = DeviceBusinessState;

test('it names the busy devices by what they do, and goes once one of those that count is free', () => {
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  const put = (sn: string, status: DeviceBusinessState) =>
    act(() => {
      manager.registerDevice(sn);
      const device = { sn, deviceName: `Stage ${sn}`, status } as DeviceRecord;
      manager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, device);
    });
  for (const sn of ['A', 'B']) put(sn, businessFree);

  const onOpenChange = vi.fn();
  const draw = (isScreenModule = false) => (
    <BusyDeviceMask snList={['A', 'B']} isScreenModule={isScreenModule} onOpenChange={onOpenChange}>
      panel
    </BusyDeviceMask>
  );
  const { container, rerender } = render(draw());
  const readMask = () => container.querySelector('.loading-wrapper-multiple-mask')?.textContent;
  expect(readMask()).toBeUndefined();

  for (const sn of ['A', 'B']) put(sn, underUpgrade);
  expect(readMask()).toMatch(/^【Stage A】【Stage B】：/);

  put('A', businessFree);
  act(() => useScreenStore.getState().setSelectedDevice(['B']));
  expect(readMask()).toBeUndefined();
  rerender(draw(true));
  expect(readMask()).toMatch(/^【Stage B】：/);
  expect(onOpenChange.mock.calls).toEqual([[true], [false], [true]]);
});

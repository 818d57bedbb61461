import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { addEmptyScreen } from '../lifecycle/emptyScreens';
import { InterfaceBar } from './InterfaceBar';

vi.mock('../../foundation/logging/logger');

const B = 'SIM30006B';

afterEach(cleanup);

test('an empty screen is offered the connectors of a device as soon as these are known', async () => {
  await startLiveScreens();
  const interfaces = [...readDeviceInterfaceList(B)];
  deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.interfaceList, []);
  addEmptyScreen();
  const { container } = render(<InterfaceBar />);
  const listDevices = () =>
    [...container.querySelectorAll<HTMLElement>('[data-device]')].map((one) => one.dataset.device);
  expect(listDevices()).not.toContain(B);
  act(() => deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.interfaceList, interfaces));
  await expect.poll(listDevices).toContain(B);
});

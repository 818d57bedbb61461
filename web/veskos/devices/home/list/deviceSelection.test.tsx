import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A, B } from '../../../../../tests/support/showBench';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useSelectedScreenDevices } from '../../../screens/page/useSelectedScreenDevices';
import { DeviceMaintenancePage } from '../../maintain/DeviceMaintenancePage';
import { DeviceListItem } from './DeviceListItem';
import { handleDeviceSelectClick, handleDragStartPoint } from './deviceSelection';

afterEach(cleanup);

const GROUP = { devices: [{ sn: 'A' }, { sn: 'B' }] };
const plain = { ctrlKey: false, shiftKey: false };
const ctrl = { ...plain, ctrlKey: true };
const shift = { ...plain, shiftKey: true };

test.for([
  [plain, { sn: 'B' }, 'B'],
  [plain, GROUP, 'A B'],
  [ctrl, { sn: 'B' }, 'A C B'],
  [shift, { sn: 'C' }, 'A'],
  [ctrl, GROUP, 'A C'],
] as const)('a click with %j on %j selects %s', ([event, node, expected]) => {
  useDeviceListStore.setState({ selectedDeviceSN: ['A', 'C'] });
  handleDeviceSelectClick(event, { sn: 'X' }, true);
  handleDeviceSelectClick(event, node);
  expect(useDeviceListStore.getState().selectedDeviceSN.join(' ')).toBe(expected);
});

test('several devices are selected with Ctrl, while the one on display stays', async () => {
  await startLiveConsole();
  const { container } = render(
    <>
      <DeviceListItem sn={A} />
      <DeviceListItem sn={B} />
    </>,
    { wrapper: MemoryRouter },
  );
  const row = (sn: string) => container.querySelector(`[data-sn=${sn}] .enter`) ?? expect.unreachable();
  fireEvent.click(row(A));
  await expect.poll(() => useDeviceDataStore.getState().selectDeviceKey).toBe(A);
  fireEvent.click(row(B), { ctrlKey: true });
  expect([A, B].map((sn) => row(sn).getAttribute('aria-pressed'))).toEqual(['true', 'true']);
  expect(useDeviceDataStore.getState().selectDeviceKey).toBe(A);
});

test('the devices of the chosen screen become the selection, which the maintenance page empties', async () => {
  await startLiveConsole();
  const readSelected = () => useDeviceListStore.getState().selectedDeviceSN;
  useDeviceListStore.getState().setSelectedDeviceSN(['other']);
  render(<Chosen />);
  await expect.poll(readSelected).toEqual([A, B]);
  render(<DeviceMaintenancePage />, { wrapper: MemoryRouter });
  expect(readSelected()).toEqual([]);
});

function Chosen() {
  useSelectedScreenDevices();
  return null;
}

test('a drag starts where the pointer or the first finger is', () => {
  const startOf = (event: object) =>
    handleDragStartPoint({ active: { id: 7, data: 'A' }, activatorEvent: event as Event });
  expect(startOf({ clientX: 3, clientY: 4 })).toEqual({ activeId: '7', activeData: 'A', startPoint: { x: 3, y: 4 } });
  expect(startOf({ touches: [{ clientX: 5, clientY: 6 }] }).startPoint).toEqual({ x: 5, y: 6 });
  expect(startOf({ key: 'Enter' }).startPoint).toEqual({ x: 0, y: 0 });
});

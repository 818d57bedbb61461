import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { toastStore } from '../../../../kit/toast/toast';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import type { DeviceRecord } from '../../../foundation/types/device';
import { beginSession, useBenchSession } from '../runner/benchSession';
import { ScannedSn } from './ScannedSn';
import { scannedSnAtom, takingAtom } from './testedDevice';

afterEach(cleanup);
afterEach(() => takingAtom.set(''));

const device = (sn: string) => ({ sn, online: DeviceOnlineState.online }) as DeviceRecord;

/** Puts the device "A1" under test, whose label was scanned. */
async function open() {
  useDeviceListStore.setState({ allDeviceList: [device('A1'), device('B2')] });
  useDeviceDataStore.setState({ deviceDataModel: device('A1') });
  scannedSnAtom.set('A1');
  await beginSession('A1');
  toastStore.setState({ newest: undefined });
  render(<ScannedSn />);
  const field = screen.getByRole('textbox');
  const readSession = () => useBenchSession.getState().id;
  const press = async (text?: string) => {
    // The first character replaces the number that was taken over.
    if (text) fireEvent.keyDown(field, { key: text.charAt(0) });
    if (text) fireEvent.change(field, { target: { value: text } });
    await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
    fireEvent.keyUp(field, { key: 'Enter' });
  };
  return { press, readSession };
}

test('a further Enter keeps what has been tested, and only a further scan begins anew', async () => {
  const { press, readSession } = await open();
  const first = readSession();
  await press();
  expect(readSession()).toBe(first);
  await press('A1');
  expect(readSession()).toBe(first + 1);
});

test('the button that ends the tests stays in its place, or a double click would take the next device', async () => {
  await open();
  act(() => scannedSnAtom.set('B2'));
  expect(document.querySelector('.flaw')).toBeTruthy();
  const find = () => document.querySelector<HTMLButtonElement>('[data-command=end-tests]');
  // The reason would go with the device, and lets what lies below it move up.
  const readAbove = () => find()?.previousElementSibling?.tagName;
  expect(readAbove()).toBe('INPUT');
  act(() => find()?.click());
  expect([find()?.disabled, readAbove()]).toEqual([true, 'INPUT']);
});

test('a label that is read twice is no wrong label while its device is being taken', async () => {
  const { press } = await open();
  takingAtom.set('B2');
  await press('B2');
  expect(toastStore.getState().newest).toBeUndefined();
});

test('a label that is read in small letters, as with the caps lock on, is that of the device', async () => {
  const { press, readSession } = await open();
  const first = readSession();
  await press('a1');
  expect(toastStore.getState().newest).toBeUndefined();
  expect([scannedSnAtom.get(), readSession()]).toEqual(['A1', first + 1]);
});

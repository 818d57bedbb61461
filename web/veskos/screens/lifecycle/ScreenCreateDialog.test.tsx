import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CanvasInfo } from '../../foundation/types/topology';
import { ScreenCreateDialog } from './ScreenCreateDialog';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a device can be chosen for an LED wall as soon as one of its canvases is known to be free', async () => {
  await startLiveScreens();
  const know = (canvases: CanvasInfo[]) =>
    deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.canvasList, canvases);
  know([]);
  const initialInfo = { screenName: 'Wall 2', selectedInfo: [], screenType: ScreenType.LED };
  render(<ScreenCreateDialog kind="screen" initialInfo={initialInfo} />, { wrapper: MemoryRouter });
  const box = () => document.querySelector<HTMLInputElement>(`input[value="${BOX}"]`);
  // The dialog is drawn once more when it has asked who shares the outputs.
  await setTimeout(100);
  expect(box()?.disabled).toBe(true);
  know([{ canvasID: 99 } as CanvasInfo]);
  await expect.poll(() => box()?.disabled).toBe(false);
});

test('a new name leaves a screen its device that is out of the list at the moment', async () => {
  const { service } = await startLiveScreens();
  const snList = [A, B];
  const initialInfo = { id: MAIN, screenName: 'Main', selectedInfo: snList, screenType: ScreenType.normal };
  render(<ScreenCreateDialog kind="screen" initialInfo={initialInfo} />, { wrapper: MemoryRouter });
  act(() => useDeviceListStore.setState(({ deviceList }) => ({ deviceList: deviceList.filter(({ sn }) => sn !== B) })));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Stage' } });
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  const holders = (name: string) =>
    snList.filter((sn) => service.state.devices[sn]?.screenList.some((one) => one.guid === MAIN && one.name === name));
  await expect.poll(() => holders('Stage')).toEqual(snList);
  await setTimeout(100);
  expect(holders('Stage')).toEqual(snList);
});

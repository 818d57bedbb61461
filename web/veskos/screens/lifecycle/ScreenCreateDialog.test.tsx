import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { ROUTES } from '../../foundation/config/routes';
import { ScreenType } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CanvasInfo } from '../../foundation/types/topology';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { selectListedScreen } from '../list/selectListedScreen';
import { useScreenStore } from '../stores/screenStore';
import { CreateScreenDialogHost } from './CreateScreenDialogHost';
import { ScreenCreateDialog } from './ScreenCreateDialog';
import { closeScreenDialog, startCreateScreen } from './saveScreen';

const BOX = 'SIM25116A';

afterEach(cleanup);

test('a device can be chosen for an LED wall as soon as one of its canvases is known to be free', async () => {
  await startLiveScreens();
  const know = (canvases: CanvasInfo[]) =>
    deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.canvasList, canvases);
  know([]);
  const initialInfo = { screenName: 'Wall 2', selectedInfo: [], screenType: ScreenType.LED };
  setPageLanguage(LocaleId.enUS);
  render(
    <PageLanguageProvider>
      <ScreenCreateDialog kind="screen" initialInfo={initialInfo} />
    </PageLanguageProvider>,
    { wrapper: MemoryRouter },
  );
  const box = () => document.querySelector<HTMLInputElement>(`input[value="${BOX}"]`);
  // The dialog is drawn once more when it has asked who shares the outputs.
  await setTimeout(100);
  expect(box()?.disabled).toBe(true);
  expect(screen.getByText(/^None of these devices can be chosen now/)).toBeTruthy();
  know([{ canvasID: 99 } as CanvasInfo]);
  await expect.poll(() => box()?.disabled).toBe(false);
  // It is the only one, and so is proposed. The operator can still take it out.
  expect(box()?.checked).toBe(true);
  fireEvent.click(box() ?? expect.unreachable());
  expect(box()?.checked).toBe(false);
});

test('a name that another console gives to a screen meanwhile is taken, and the own one is not while it is saved', async () => {
  const { service } = await startLiveScreens();
  startCreateScreen('screen');
  act(() => useScreenStore.getState().setCurrentEditScreen({ screenName: 'Wall 2', selectedInfo: [A] }));
  await setPageLanguage(LocaleId.enUS);
  render(<CreateScreenDialogHost />, {
    wrapper: ({ children }) => (
      <MemoryRouter>
        <PageLanguageProvider>{children}</PageLanguageProvider>
      </MemoryRouter>
    ),
  });
  const isTaken = () => document.querySelector('.field > .flaw') !== null;
  const rename = (name: string) =>
    act(() =>
      useScreenStore.setState(({ screenList }) => ({
        screenList: screenList.map((one) => (one.id === MAIN ? { ...one, name } : one)),
      })),
    );
  expect(isTaken()).toBe(false);
  rename('Wall 2');
  expect(isTaken()).toBe(true);
  rename('Main');
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/normal-create', delayMs: 200, times: 1 });
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  rename('Wall 2');
  expect(isTaken()).toBe(false);
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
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

test.for([true, false])('a new LED wall leads to its page only while its dialog is open: %s', async (staysOpen) => {
  const { service } = await startLiveScreens();
  const state = () => useScreenStore.getState();
  act(() => selectListedScreen(MAIN));
  startCreateScreen('screen', undefined, ScreenType.LED);
  state().setCurrentEditScreen({ screenName: 'Wall 2', selectedInfo: [BOX], screenType: ScreenType.LED });
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.canvasList, [{ canvasID: 99 } as CanvasInfo]);
  const Path = () => <output>{useLocation().pathname}</output>;
  render(
    <MemoryRouter>
      <CreateScreenDialogHost />
      <Path />
    </MemoryRouter>,
  );
  const endpoint = 'POST vexhub/screen/normal-create';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 200, times: 1 });
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' });
  if (!staysOpen) act(closeScreenDialog);
  await expect.poll(() => state().allScreen.map(({ name }) => name)).toContain('Wall 2');
  await setTimeout(200);
  const [made] = state().allScreen.filter(({ name }) => name === 'Wall 2');
  const path = screen.getByRole('status').textContent;
  expect([path, state().selectedId]).toEqual(staysOpen ? [ROUTES.ledScreen, made?.guid] : ['/', MAIN]);
});

test('the dialog ends with its page, and does not come up by itself when that is opened again', async () => {
  await startLiveScreens();
  startCreateScreen('screen');
  const page = render(<CreateScreenDialogHost />, { wrapper: MemoryRouter });
  expect(screen.queryByRole('dialog')).not.toBeNull();
  page.unmount();
  render(<CreateScreenDialogHost />, { wrapper: MemoryRouter });
  expect(screen.queryByRole('dialog')).toBeNull();
});

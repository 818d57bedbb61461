/*
 * Renders the maintenance tab on top of a started console and checks how its filter and its
 * selection react when screens, devices or cabinets change underneath. Changes come in two ways:
 * written straight into a store inside act, or caused in the service, in which case the test polls
 * until the page has caught up.
 */
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { readScreen, useScreenStore } from '../../screens/stores/screenStore';
import { CabinetMaintenance } from './CabinetMaintenance';

// The tests search the whole document, so a table left over from an earlier test would be found as
// well.
afterEach(cleanup);

/**
 * The language is set before rendering because a later test looks for English texts such as "Yes".
 */
function showTable(): void {
  setPageLanguage(LocaleId.enUS);
  const router = createMemoryRouter([{ path: '*', element: <CabinetMaintenance /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
}

/**
 * Reads the names and prepares the removal of the first screen, which is the one the test picks in
 * the filter.
 */
const listScreens = () => {
  const { screenList } = useScreenStore.getState();
  return {
    names: screenList.map(({ name }) => name),
    drop: () => useScreenStore.setState({ screenList: screenList.slice(1) }),
  };
};
const listDevices = () => {
  const { deviceList } = useDeviceListStore.getState();
  const names = deviceList.map(({ deviceName }) => deviceName);
  return { names, drop: () => useDeviceListStore.setState({ deviceList: deviceList.slice(1) }) };
};

// The list functions are passed uncalled, since the stores are to be read only after the console
// has started.
test.each([
  ['a screen that has been deleted', listScreens],
  ['a device that has left', listDevices],
])('%s no longer narrows the table', async (_, list) => {
  await startLiveConsole();
  showTable();
  const readFilter = () => document.querySelector('.device-filter')?.textContent;
  const before = readFilter();
  const { names, drop } = list();
  fireEvent.mouseDown(screen.getAllByRole('combobox')[0] ?? expect.unreachable());
  fireEvent.click(await screen.findByTitle(names[0] ?? expect.unreachable()));
  // Makes sure that the choice did narrow the filter; without this, the last check would pass even
  // if nothing had ever been picked.
  expect(readFilter()).not.toBe(before);
  act(drop);
  expect(readFilter()).toBe(before);
});

test('a cabinet stays chosen until a backup replaces the project of its own device', async () => {
  const { service } = await startLiveScreens();
  showTable();
  // Looks the checkbox up anew each time, so that polling also works before the table is drawn.
  const readAll = () => screen.queryAllByRole<HTMLInputElement>('checkbox')[0];
  const isEnabled = () => readAll()?.disabled === false;
  const restart = () => document.querySelector('[data-command=cabinet-restart]') ?? expect.unreachable();
  await expect.poll(isEnabled).toBe(true);
  fireEvent.click(readAll() ?? expect.unreachable());
  expect(restart().hasAttribute('disabled')).toBe(false);
  const { sn = expect.unreachable() } = useLedScreenStore.getState().ledScreenList[0] ?? {};
  const { deviceList } = useDeviceListStore.getState();
  // All other devices leave, which must not touch the choice on the one that stays.
  act(() => useDeviceListStore.setState({ deviceList: deviceList.filter((device) => device.sn === sn) }));
  expect(restart().hasAttribute('disabled')).toBe(false);
  const setStatus = async (status: DeviceBusinessState, isFree: boolean) => {
    service.cause(sn, 'condition', { status });
    await expect.poll(isEnabled).toBe(isFree);
  };
  // A busy cabinet is left out of the selection in any case. Only the return to the free state
  // shows whether the choice was really forgotten: the checkbox can be used again, yet the restart
  // stays disabled.
  await setStatus(DeviceBusinessState.isApplyRestore, false);
  await setStatus(DeviceBusinessState.businessFree, true);
  expect(restart().hasAttribute('disabled')).toBe(true);
});

test('a restart names the screens that go dark, and is no longer offered once the chosen cabinets have gone', async () => {
  const { service } = await startLiveScreens();
  const wall = readScreen(useLedScreenStore.getState().ledScreenList[0]?.guid);
  showTable();
  const isEnabled = (element: HTMLElement | undefined) => element && !element.hasAttribute('disabled');
  const readAll = () => screen.queryAllByRole('checkbox')[0];
  await expect.poll(() => isEnabled(readAll())).toBe(true);
  fireEvent.click(readAll() ?? expect.unreachable());
  fireEvent.click(document.querySelector('[data-command=cabinet-restart]') ?? expect.unreachable());
  const confirm = await screen.findByRole('button', { name: 'Yes' });
  expect(isEnabled(confirm)).toBe(true);
  expect(screen.getByRole('dialog').textContent).toContain(`These screens go dark: ${wall?.name}`);
  // The dialog stays open while its cabinets go offline, so the button found earlier has to become
  // disabled in place.
  for (const sn of Object.keys(service.state.devices)) {
    service.cause(sn, 'condition', { online: DeviceOnlineState.offline });
  }
  await expect.poll(() => isEnabled(confirm)).toBe(false);
});

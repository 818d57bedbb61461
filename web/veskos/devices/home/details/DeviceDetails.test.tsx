/*
 * Draws the device page in a router and the language provider against a live console, and checks
 * what stands beside its tabs or covers them. The device is chosen through the shared store and
 * the tab through the route, so both are set before the page is drawn. Each test starts its own
 * console and sets the language to English, since it looks for English words.
 */
import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { ROUTES } from '../../../foundation/config/routes';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceTreeClickEvent } from '../../../foundation/enums/interface';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { lastDeviceClickAtom } from '../../attributes/deviceClick';
import { InterfaceCardTab } from '../../interfaceCards/InterfaceCard';
import { DeviceDetails } from './DeviceDetails';

// Takes down what a test has drawn, so that the next one does not search two pages at once.
afterEach(cleanup);

const SMALL_DESK = 'SIM29711B';

/**
 * The store has to be set before drawing, because DeviceDetails reads the device from it and draws
 * nothing without one. The path is added to the device route: '/general' opens that tab, and none
 * leaves the bare route.
 */
const open = (sn: string, path = '') => {
  useDeviceDataStore.setState({ selectDeviceKey: sn });
  return render(
    <MemoryRouter initialEntries={[`${ROUTES.device}${path}`]}>
      <PageLanguageProvider>
        <DeviceDetails />
      </PageLanguageProvider>
    </MemoryRouter>,
  );
};

test('a small desk, which has no cards, is not asked to choose one', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  vi.stubGlobal('localStorage', window.localStorage);
  onTestFinished(() => void vi.unstubAllGlobals());
  const findArea = (sn: string) => open(sn).queryByRole('complementary', { name: 'Settings' });
  expect(findArea(A)).not.toBeNull();
  // The queries search the whole document body. Were the first page left standing, its area would
  // be found again for the small desk.
  cleanup();
  expect(findArea(SMALL_DESK)).toBeNull();
});

test('a backup that replaces all that a device holds covers its page, and withdraws a question about it', async () => {
  const { service } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const { container, findByRole, queryByRole } = open(A, '/general');
  // If the button is missing, this throws here instead of firing a click at null.
  fireEvent.click(container.querySelector('[data-command=reboot]') ?? expect.unreachable());
  // The question has to be seen first, or its absence further down would prove nothing.
  await findByRole('dialog');
  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => queryByRole('dialog')).toBeNull();
  // Looks the overlay up anew at each call and gives undefined once it is gone, which the last
  // poll waits for.
  const overlay = () => container.querySelector('#J_LayoutLoading')?.textContent;
  expect(overlay()).toMatch(/restor/i);
  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(overlay).toBeUndefined();
});

test.each([
  ['overview', ''],
  ['list of outputs', `/${InterfaceCardTab.Output}`],
])('the %s opens without the settings of an input that was chosen before', async (_, path) => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  vi.stubGlobal('localStorage', window.localStorage);
  onTestFinished(() => void vi.unstubAllGlobals());
  // Stored before the page is drawn, as if input 1 had been chosen earlier. Drawing also runs the
  // effects, so an effect that clears the choice on opening has done so before the area is read.
  lastDeviceClickAtom.set({ type: DeviceTreeClickEvent.clickInterface, payload: { sn: A, interfaceId: 1 } });
  const { getByRole } = open(A, path);
  expect(getByRole('complementary', { name: 'Settings' }).textContent).toContain('Input Backup');
});

import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { ScreenType } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { MultiviewerPage } from './MultiviewerPage';

vi.mock('../canvas/LayerCanvas', () => ({ LayerCanvas: () => 'the canvas' }));
vi.mock('./MvrSourceLibrary', () => ({ MvrSourceLibrary: () => null }));

/** Opens the page with a second multiviewer. */
async function openPage() {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  const own = readDeviceScreenList(A).filter(({ screenIdObj }) => screenIdObj.type === ScreenType.MVR);
  const other = own.map((screen) => ({ ...screen, guid: 'other', screenId: 99 }));
  const show = (list: typeof own) =>
    act(() => deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.screenList, list));
  show([...own, ...other]);
  const router = createMemoryRouter([{ path: '*', element: <MultiviewerPage /> }]);
  const open = () => render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  return { ...open(), open, show, other };
}

test('the multiviewer that was chosen is shown again after another page', async () => {
  const { container, unmount, open } = await openPage();
  const listButtons = (page: Element) => [...page.querySelectorAll('.mvr-screens li button')];
  fireEvent.click(listButtons(container)[1] ?? expect.unreachable());
  unmount();
  expect(listButtons(open().container).map((button) => button.getAttribute('aria-current'))).toEqual(['false', 'true']);
});

test('when the shown multiviewer is deleted elsewhere, the next layout does not go to another one', async () => {
  const { container, show, other } = await openPage();
  const countListed = () => container.querySelectorAll('.mvr-screens li').length;
  expect([countListed(), container.textContent]).toEqual([2, expect.stringContaining('the canvas')]);
  show(other);
  expect([countListed(), container.textContent]).toEqual([1, expect.stringContaining('Please select')]);
});

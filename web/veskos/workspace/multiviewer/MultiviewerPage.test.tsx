import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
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

test('when the shown multiviewer is deleted elsewhere, the next layout does not go to another one', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  const own = readDeviceScreenList(A).filter(({ screenIdObj }) => screenIdObj.type === ScreenType.MVR);
  const other = own.map((screen) => ({ ...screen, guid: 'other', screenId: 99 }));
  const show = (list: typeof own) =>
    act(() => deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.screenList, list));
  show([...own, ...other]);
  const router = createMemoryRouter([{ path: '*', element: <MultiviewerPage /> }]);
  const { container } = render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  const countListed = () => container.querySelectorAll('.mvr-screens li').length;
  expect([countListed(), container.textContent]).toEqual([2, expect.stringContaining('the canvas')]);
  show(other);
  expect([countListed(), container.textContent]).toEqual([1, expect.stringContaining('Please select')]);
});

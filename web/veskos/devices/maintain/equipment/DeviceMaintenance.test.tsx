import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A, B } from '../../../../../tests/support/showBench';
import { setSelectedDevice, useDeviceUpgradePageStore } from '../../../api/stores/deviceUpgrade';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DeviceMaintenance } from './DeviceMaintenance';

afterEach(cleanup);

test('what is ticked while a device is slow to take its restart stays ticked', async () => {
  const { service, readSent } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  service.faults.add({ kind: 'delay', endpoint: 'PUT node/power', delayMs: 300, times: 1 });
  const router = createMemoryRouter([{ path: '*', element: <DeviceMaintenance /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  const tick = (...keys: string[]) => act(() => setSelectedDevice(new Set(keys)));
  const readTicked = () => [...useDeviceUpgradePageStore.getState().selectedDevcie];

  tick(A);
  fireEvent.click(document.querySelector('[data-command=device-upgrade-restart]') ?? expect.unreachable());
  fireEvent.click(document.querySelector('.action-dialog .ant-btn-dangerous') ?? expect.unreachable());
  await expect.poll(() => readSent('PUT node/power')).toHaveLength(1);
  fireEvent.click(screen.getAllByRole('button', { name: 'Close' }).at(-1) ?? expect.unreachable());
  tick(A, B);
  await expect.poll(readTicked).toEqual([B]);
});

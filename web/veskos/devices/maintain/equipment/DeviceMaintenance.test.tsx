import '../../../../../tests/support/drawnInProcess';
import { join } from 'node:path';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, MemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A, B } from '../../../../../tests/support/showBench';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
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

test('an export of logs covers the page on which it was begun, until the operator wants to see the table', async () => {
  const { other, run } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const saveFile = async () => ({ code: 0, data: { filePath: join(run.folder, 'show.log') } });
  Object.assign(window, { desktopBridge: { saveFile } });
  onTestFinished(() => void Reflect.deleteProperty(window, 'desktopBridge'));
  const router = createMemoryRouter([{ path: '*', element: <DeviceMaintenance /> }]);
  const { container } = render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  const findOverlay = () => container.querySelector<HTMLElement>('.progress-overlay');

  // What another console exports covers nothing here.
  other('PUT vexhub/logexport/stream', { body: { snList: [B], exportPath: run.folder } });
  await expect.poll(() => useDeviceMaintainStore.getState().upgradeProgress[B]?.rate).toBeGreaterThan(0);
  expect(findOverlay()).toBeNull();

  act(() => setSelectedDevice(new Set([A])));
  fireEvent.click(container.querySelector('[data-command=device-log-export-title]') ?? expect.unreachable());
  await expect.poll(() => findOverlay()?.textContent).toMatch(/%Exporting logs… Please wait/);
  fireEvent.click(screen.getByRole('button', { name: 'View Details' }));
  expect(findOverlay()).toBeNull();
});

test('a filter for a model whose last device has gone hides no other device', async () => {
  await startLiveConsole();
  useDeviceMaintainStore.setState({ filteredValue: ['Gone'] });
  onTestFinished(() => useDeviceMaintainStore.setState({ filteredValue: [] }));
  render(
    <MemoryRouter>
      <PageLanguageProvider>
        <DeviceMaintenance />
      </PageLanguageProvider>
    </MemoryRouter>,
  );
  // All rows can be ticked at once as soon as there are any.
  await expect.poll(() => screen.queryAllByRole('checkbox')[0]?.hasAttribute('disabled')).toBe(false);
});

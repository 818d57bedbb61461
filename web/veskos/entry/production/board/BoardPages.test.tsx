/*
 * Tests the board page against a device that leaves while the page is open. What concerns the
 * device itself, such as an open question, has to go with it, while the results of its session
 * have to stay.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { DeviceRecord } from '../../../foundation/types/device';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { beginSession, setTestResult } from '../runner/benchSession';
import { ProductionRoute } from '../shell/ProductionRoute';
import { BoardTestPage } from './BoardPages';

// Takes the drawn page down, so that the queries of one test do not find the elements of another.
afterEach(cleanup);

/**
 * Makes this the device that the page tests, online, or leaves the page without a device when no
 * serial number is given.
 */
const take = (sn?: string) =>
  useDeviceDataStore.setState({
    deviceDataModel: sn ? ({ sn, online: DeviceOnlineState.online } as DeviceRecord) : undefined,
  });

// The device goes and the next one comes in two separate steps, so the page is also drawn once
// with no device in between.
test('the question whether a device is to get its own program back does not go on with the next one', async () => {
  await setPageLanguage(LocaleId.enUS);
  take('A7');
  const { container } = render(<BoardTestPage />, { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector('[data-command=restore-device]') ?? expect.unreachable());
  expect(screen.queryByRole('dialog')).toBeTruthy();
  act(() => take());
  act(() => take('B8'));
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a device that has left its project after its tests can still be handed in', async () => {
  await setPageLanguage(LocaleId.enUS);
  take('A7');
  useDeviceListStore.setState({ allDeviceList: [{ sn: 'A7' } as DeviceRecord] });
  await beginSession('A7');
  const { container } = render(<BoardTestPage />, { wrapper: PageLanguageProvider });
  await act(() => setTestResult({ testKey: 'fanDetection', page: ProductionRoute.boardTest, testStatus: 1 }));
  act(() => take());
  expect(container.querySelector('.result-upload')?.textContent).toContain('1 × Pass');
});

import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findDeviceSection } from '../../device/settings/deviceSetting';
import { DeviceBusinessState, FanMode } from '../../foundation/enums/device';
import { LocaleId } from '../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { DeviceSettings } from './DeviceSettings';

const HOUR_MS = 3_600_000;

afterEach(cleanup);

test('the open settings are those of the backup that another console has loaded', async () => {
  const { service, other } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  render(<DeviceSettings sn={A} />, { wrapper: PageLanguageProvider });
  const readMode = () => findDeviceSection(A, DeviceStoreKey.nodeSettings)?.fanMode;
  await expect.poll(readMode).toBeDefined();
  const mode = readMode() === FanMode.silent ? FanMode.power : FanMode.silent;

  service.cause(A, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.isApplyRestore);
  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  other('POST node/fan/mode', { sn: A, body: { nodeId: 1, mode } });
  await expect.poll(readMode).toBe(mode);
});

test('a time or zone that another console has set stays when the other of them is set here', async () => {
  const { device, other } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  render(<DeviceSettings sn={A} />, { wrapper: PageLanguageProvider });
  const takeOver = await screen.findByRole('button', { name: "Use this computer's time" });
  const setElsewhere = (zone: string, aheadMs: number) =>
    other('PUT node/clock', { sn: A, body: { nodeId: 1, time: { timestamp: Date.now() + aheadMs, zone } } });
  const isAhead = () => device(A).clockInfo.offsetMs > HOUR_MS / 2;

  setElsewhere('Asia/Tokyo', HOUR_MS);
  fireEvent.click(takeOver);
  await expect.poll(isAhead).toBe(false);
  expect(device(A).clockInfo.zone).toBe('Asia/Tokyo');

  setElsewhere('Asia/Tokyo', HOUR_MS);
  const zone = screen.getByRole('combobox', { name: 'Time Zone' });
  await expect.poll(() => zone.closest('.ant-select-disabled')).toBeNull();
  fireEvent.mouseDown(zone);
  fireEvent.change(zone, { target: { value: 'Europe/London' } });
  fireEvent.click(await screen.findByTitle('Europe/London'));
  await expect.poll(() => device(A).clockInfo.zone).toBe('Europe/London');
  expect(isAhead()).toBe(true);
});

import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getCachedDeviceToken } from '../../device/core/accessToken';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { OutsideSyncSource } from './OutsideSyncSource';

afterEach(cleanup);

test('a device outside the project tells its sync source, and nothing is claimed while it is offline', async () => {
  await startLiveConsole();
  const { allDeviceList, deviceList } = useDeviceListStore.getState();
  const device = allDeviceList.find(({ sn }) => sn === 'SIM30006M') ?? expect.unreachable();
  expect(deviceList).not.toContain(device);
  setPageLanguage(LocaleId.enUS);
  const { container, rerender } = render(<OutsideSyncSource device={device} />, { wrapper: PageLanguageProvider });
  await expect.poll(() => container.textContent).toContain('Internal Frame Rate');
  expect(getCachedDeviceToken(device.sn)).toBeDefined();
  rerender(<OutsideSyncSource device={{ ...device, online: DeviceOnlineState.offline }} />);
  await expect.poll(() => container.textContent).toContain('--');
});

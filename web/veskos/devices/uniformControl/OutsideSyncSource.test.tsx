import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getCachedDeviceToken } from '../../device/core/accessToken';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { OutsideSyncSource } from './OutsideSyncSource';

// The page's requests need the network of the test process, which a whole simulated browser would replace.
vi.hoisted(async () => {
  const { Window } = await import('happy-dom');
  const window = new Window();
  const names = ['document', 'Element', 'HTMLElement', 'SVGElement', 'Node', 'ShadowRoot', 'getComputedStyle'] as const;
  Object.assign(globalThis, Object.fromEntries(names.map((name) => [name, window[name]])), { window });
});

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

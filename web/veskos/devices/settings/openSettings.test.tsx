import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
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

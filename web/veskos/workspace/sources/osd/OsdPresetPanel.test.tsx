import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { setDeviceReadiness } from '../../../api/stores/projectDevices';
import { deviceManager } from '../../../device/core/DeviceManager';
import { LocaleId } from '../../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { OsdPresetPanel } from './OsdPresetPanel';

const A = 'SIM30006A';

afterEach(cleanup);

test('presets that are still being read are not said to be missing', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.osdTemplateList, []);
  setDeviceReadiness(A, { stage: 'loading', percent: 20 });
  render(<OsdPresetPanel snList={[A]} search="" />, { wrapper: PageLanguageProvider });
  const readNote = () => document.querySelector('.osd-panel-container p')?.textContent;
  expect(readNote()).toBe('Loading...');
  act(() => setDeviceReadiness(A, { stage: 'ready' }));
  expect(readNote()).toBe('No OSD presets');
});

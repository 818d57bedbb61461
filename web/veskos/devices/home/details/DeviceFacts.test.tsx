// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { deviceManager } from '../../../device/core/DeviceManager';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { LocaleId } from '../../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { HealthFacts } from './DeviceFacts';

// Three parts go in: two supplies and one fan, told apart by their customId. HealthFacts numbers
// each kind by itself, so the supplies become 1 and 2, while the single fan gets no number.
// Counted together, the fan would have been a third supply.
test('the fans of power supplies are not counted among the supplies', async () => {
  // Makes the manager that is filled below the one that is found through the global instances.
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  await setPageLanguage(LocaleId.enUS);
  deviceManager.registerDevice('A');
  const normal = { iSignal: 1, voltage: SelfTestState.normal };
  const powers = [
    { customId: '99-0-42', index: 0, ...normal },
    { customId: '99-1-42', index: 1, ...normal },
    { customId: 'fan-99-0-42', index: 0, ...normal },
  ];
  // Only monitoring data is given. The facts about occupation, self-check and synchronisation have
  // no value and are left out, so the terms found are those of the power parts alone.
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.deviceMonitorInfo, {
    devicestateInfo: [],
    monitorStatus: { powers },
  });
  const { getAllByRole } = render(<HealthFacts sn="A" />, { wrapper: PageLanguageProvider });
  expect(getAllByRole('term').map(({ textContent }) => textContent)).toEqual(['Power 1', 'Power 2', 'Power fan']);
});

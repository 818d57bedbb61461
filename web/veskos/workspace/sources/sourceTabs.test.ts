// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { deviceManager } from '../../device/core/DeviceManager';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useOfferedTabs } from './sourceTabs';

test.each([
  [1, [Tab.InputSource, Tab.Screen, Tab.Bkg]],
  [0, [Tab.InputSource, Tab.Screen]],
])('live backgrounds that only LED walls have are offered: %i', (support, tabs) => {
  const features = `<Features><LiveBKG Support="${support}" MaxCount="4"/></Features>`;
  const description = describedBy({
    'device/screen_32.xml': `<Device><Screens><Screen>${features}</Screen></Screens></Device>`,
  });
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.xml, description);
  expect(renderHook(() => useOfferedTabs(['A'])).result.current).toEqual(tabs);
});

import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { A, MAIN } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';
import { OutputFactsSection } from './OutputFactsSection';

afterEach(cleanup);

test('a connector to which its device gives no name is named after its slot', async () => {
  await startLiveScreens();
  const output = findScreen(MAIN)?.mosaic.outputs.find(({ sn }) => sn === A) ?? expect.unreachable();
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
    list.map((record) => ({ ...record, auxiliaryInfo: { ...record.auxiliaryInfo, alias: '' } })),
  );
  useScreenStore.setState({ selectInterfaces: [output] });
  const { container } = render(<OutputFactsSection />, { wrapper: PageLanguageProvider });
  expect(container.textContent).toMatch(/OUT \d+-\d+ · HDMI/);
});

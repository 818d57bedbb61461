import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { closeProject } from '../../../device/project/projectActions';
import { takeUnderTest } from './testedDevice';

const SN = 'SIM30006M';

test('a device that another console holds does not come under test', async () => {
  vi.stubGlobal('window', globalThis);
  const { service } = await startLiveConsole();
  closeProject();
  service.cause(SN, 'otherController', { holdsDevice: 1 });
  expect(await takeUnderTest(SN)).toBeDefined();
  expect(useDeviceDataStore.getState().deviceDataModel).toBeUndefined();
  service.cause(SN, 'otherController', { holdsDevice: 0 });
  expect(await takeUnderTest(SN)).toBeUndefined();
});

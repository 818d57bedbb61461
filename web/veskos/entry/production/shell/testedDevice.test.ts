import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { closeProject } from '../../../device/project/projectActions';
import { releaseDevice, takeUnderTest } from './testedDevice';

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

test('a device whose tests are ended while it is still being taken stays free for other consoles', async () => {
  vi.stubGlobal('window', globalThis);
  await startLiveConsole();
  const taken = takeUnderTest(SN);
  releaseDevice();
  await taken;
  expect(useDeviceListStore.getState().occupySnList).toEqual([]);
});

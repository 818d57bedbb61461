import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { closeProject } from '../../../device/project/projectActions';
import { freeTestedDevice, releaseDevice, takeUnderTest } from './testedDevice';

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

test.for([
  ['whose tests are ended', releaseDevice],
  ['that makes way for the console', freeTestedDevice],
] as const)('a device %s while it is still being taken stays free for others', async ([, leave]) => {
  vi.stubGlobal('window', globalThis);
  await startLiveConsole();
  const taken = takeUnderTest(SN);
  leave();
  await taken;
  expect(useDeviceListStore.getState().occupySnList).toEqual([]);
});

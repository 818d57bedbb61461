import { expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { closeProject, findDevices } from '../../../device/project/projectActions';
import { releaseDevice, signOut, takeUnderTest } from './testedDevice';

const SN = 'SIM30006M';
const NEW = 'SIM28942M';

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

test('a label that the scanner reads twice gives a new device one project', async () => {
  vi.stubGlobal('window', globalThis);
  const { service, readSent } = await startLiveConsole();
  service.happen(({ state }) => {
    const device = state.devices[NEW];
    if (device) device.baseInfo.projectInfo.identify = '';
  });
  await findDevices();
  const before = readSent('PUT vexhub/project').length;
  expect(await Promise.all([takeUnderTest(NEW), takeUnderTest(NEW)])).toEqual([undefined, undefined]);
  expect(readSent('PUT vexhub/project').length - before).toBe(1);
  expect(useDeviceDataStore.getState().selectDeviceKey).toBe(NEW);
});

test('of two devices that are chosen in quick succession, the last one comes under test', async () => {
  vi.stubGlobal('window', globalThis);
  const { service } = await startLiveConsole();
  // The first device needs a new project, which takes its time.
  service.happen(({ state }) => {
    const device = state.devices[NEW];
    if (device) device.baseInfo.projectInfo.identify = '';
  });
  await findDevices();
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'PUT vexhub/project', times: 1 });
  await Promise.all([takeUnderTest(NEW), takeUnderTest(A)]);
  expect(useDeviceDataStore.getState().selectDeviceKey).toBe(A);
  expect(useProjectDeviceStore.getState().project?.snList).toContain(A);
});

test.for([
  ['whose tests are ended', releaseDevice],
  ['whose operator signs out', signOut],
] as const)('a device %s while it is still being taken stays free for others', async ([, leave]) => {
  vi.stubGlobal('window', globalThis);
  await startLiveConsole();
  const taken = takeUnderTest(SN);
  leave();
  await taken;
  expect(useDeviceListStore.getState().occupySnList).toEqual([]);
});

import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { resetDevice } from './resetDevice';

test('a reset whose end is not reported has worked once the device has left its project', async () => {
  const { service } = await startLiveConsole();
  const tag = DeviceReportTag.factoryResetProgressTag;
  service.faults.add({ kind: 'dropReports', endpoint: 'POST node/factory-reset', tag });
  const device = useDeviceListStore.getState().allDeviceList.find(({ sn }) => sn === A) ?? expect.unreachable();
  expect(await resetDevice(device)).toBeUndefined();
  expect(service.state.devices[A]?.baseInfo.projectInfo.identify).toBe('');
}, 20_000);

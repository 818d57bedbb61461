import { expect, onTestFinished, test } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import { A } from '../../../../../tests/support/showBench';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { startDeviceReports } from '../../../device/reports/startDeviceReports';
import { inspectDevices } from './deviceTasks';
import { buildMaintainRow } from './maintainRows';

const MINI = 'SIM29711A';

test('what devices have found when they checked themselves is kept, also that of a small console', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  const snList = [A, MINI];
  const listRows = () => useDeviceListStore.getState().allDeviceList.filter(({ sn }) => snList.includes(sn));
  await expect.poll(listRows).toHaveLength(2);
  const readFound = () => snList.map((sn) => useDeviceMaintainStore.getState().inspections[sn]?.result !== undefined);

  await inspectDevices(listRows().map((record) => buildMaintainRow(record)));
  expect(readFound()).toEqual([true, true]);
  service.cause(MINI, 'condition', { online: 0 });
  await expect.poll(readFound).toEqual([true, false]);
});

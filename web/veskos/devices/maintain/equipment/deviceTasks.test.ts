/*
 * Runs the maintenance commands against a live page, whose test service can lose answers and
 * change the condition of a device. Rows are built from the device list, and the outcome is read
 * from the maintenance store, the toasts or the request that was sent. Tests that depend on what
 * devices report start those reports before the page, and hand over what ends them to the end of
 * the test.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import { A, B } from '../../../../../tests/support/showBench';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { onFactoryResetProgressPush } from '../../../api/stores/taskProgress';
import { startDeviceReports } from '../../../device/reports/startDeviceReports';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import {
  DeviceOperateResult,
  DeviceOperateType,
  FactoryResetStatus,
  RestoreRetainMode,
} from '../../../foundation/enums/tasks';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { inspectDevices, resetDevices, restartDevices, upgradeDevices } from './deviceTasks';
import { buildMaintainRow } from './maintainRows';

const MINI = 'SIM29711A';

test('what devices have found when they checked themselves is kept, also that of a small console', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  const snList = [A, MINI];
  const listRows = () => useDeviceListStore.getState().allDeviceList.filter(({ sn }) => snList.includes(sn));
  await expect.poll(listRows).toHaveLength(2);
  // A check that failed leaves an entry too, but one without a result, so the result is what
  // counts.
  const readFound = () => snList.map((sn) => useDeviceMaintainStore.getState().inspections[sn]?.result !== undefined);

  await inspectDevices(listRows().map((record) => buildMaintainRow(record)));
  expect(readFound()).toEqual([true, true]);
  // Going offline makes the findings of a device lapse, but only its own: those of the other one
  // stay.
  service.cause(MINI, 'condition', { online: 0 });
  await expect.poll(readFound).toEqual([true, false]);
});

const listRow = (sn: string) =>
  useDeviceListStore
    .getState()
    .allDeviceList.filter((record) => record.sn === sn)
    .map((record) => buildMaintainRow(record));
const readTask = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

test('a factory reset that the device reports is not shown as failed when the answer is lost', async () => {
  onTestFinished(startDeviceReports());
  const { service, toasts } = await startLivePage();
  service.faults.add({ kind: 'stall', endpoint: 'POST node/factory-reset' });
  // With the answer lost, the device's own report decides. It puts a running task in the store,
  // which keeps the command from marking the row as failed and from raising a toast.
  await resetDevices(listRow(A), RestoreRetainMode.SAVE_DATA);
  const running = { operateType: DeviceOperateType.RESTORE, result: DeviceOperateResult.UPGRADING };
  expect([readTask(A), toasts]).toMatchObject([running, []]);
});

test('a device that restarts without an answer is followed until it is back', async () => {
  onTestFinished(startDeviceReports());
  const { service, toasts } = await startLivePage();
  service.faults.add({ kind: 'stall', endpoint: 'PUT node/power' });
  // A lost answer counts as accepted if the device has gone offline meanwhile, so the row shows a
  // running restart and no toast appears.
  await restartDevices(listRow(B));
  const restart = { operateType: DeviceOperateType.RESET, result: DeviceOperateResult.UPGRADING };
  expect([readTask(B), toasts]).toMatchObject([restart, []]);
  await expect.poll(() => readTask(B)?.result, { timeout: 20_000 }).toBe(DeviceOperateResult.SUCCESS);
});

test('a factory reset whose end was not reported is no longer shown once the device is free', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  const { theDeviceIsBeingRestoredToFactoryDefaults: resetting, businessFree: free } = DeviceBusinessState;
  // The task is put up by a pushed report alone, without a command from this page.
  onFactoryResetProgressPush({ protocolHeader: { sn: B }, protocolData: { status: FactoryResetStatus.running } });
  const readStatus = () => readDeviceBaseInfo(B)?.status;
  service.cause(B, 'condition', { status: resetting });
  // Waiting here makes sure that the page has seen the device busy before it is reported free.
  await expect.poll(readStatus).toBe(resetting);
  expect(readTask(B)?.operateType).toBe(DeviceOperateType.RESTORE);
  service.cause(B, 'condition', { status: free });
  await expect.poll(readStatus).toBe(free);
  await expect.poll(() => readTask(B)).toBeUndefined();
});

test('an upgrade goes to the address that its device has by now', async () => {
  const { service } = await startLivePage();
  const answer = vi.spyOn(service, 'answer');
  // Gives the row an address other than the device's present one, as if it had changed since the
  // row was ticked.
  const rows = listRow(A).map((row) => ({ ...row, ip: '10.0.0.9' }));
  await upgradeDevices(rows, { path: 'none.img', version: '2', modelId: 0 });
  // Other requests, such as a login, may be sent too, so the upgrade is picked out by its name.
  const [sent] = answer.mock.calls.map(([command]) => command).filter(({ name }) => name.endsWith('device/upgrade'));
  const { ip, port } = readDeviceBaseInfo(A) ?? expect.unreachable();
  expect(JSON.parse(sent?.form?.fields.deviceConfigList ?? '')).toEqual([{ sn: A, ip, port }]);
});

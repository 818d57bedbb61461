import { expect, onTestFinished, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A, B } from '../../../../tests/support/showBench';
import { useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { startDeviceReports } from '../../device/reports/startDeviceReports';
import { PowerMode } from '../../foundation/enums/device';
import { DeviceOperateType } from '../../foundation/enums/tasks';
import { switchPower } from './switchPower';

test('a device that goes down without an answer has done as asked, and its restart is shown', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  service.faults.add({ kind: 'stall', endpoint: 'PUT node/power' });
  expect(await switchPower(A, PowerMode.restart)).toBeUndefined();
  expect(await switchPower(B, PowerMode.hardShutdown)).toBeUndefined();
  const { [A]: restart, [B]: shutdown } = useDeviceMaintainStore.getState().upgradeProgress;
  expect([restart?.operateType, shutdown]).toEqual([DeviceOperateType.RESET, undefined]);
});

test('a device that refuses stays as it is, and tells why', async () => {
  const { service } = await startLivePage();
  service.faults.add({ kind: 'refusal', endpoint: 'PUT node/power', code: 77, message: 'no', times: 1 });
  expect(await switchPower(B, PowerMode.restart)).toMatchObject({ code: 77 });
  expect(useDeviceMaintainStore.getState().upgradeProgress[B]).toBeUndefined();
});

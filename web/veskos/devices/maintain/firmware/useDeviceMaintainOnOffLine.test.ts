import '../../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLivePage } from '../../../../../tests/support/livePage';
import * as nodes from '../../../api/endpoints/nodeSettings';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { onDeviceUpgradeProgressPush } from '../../../api/stores/taskProgress';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../../device/reports/reportBus';
import { DeviceOccupant } from '../../../foundation/enums/device';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { DeviceOperateResult } from '../../../foundation/enums/tasks';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../../foundation/types/device';
import { fetchUpgradeProgressOnOnline, useDeviceMaintainOnOffLine } from './useDeviceMaintainOnOffLine';

afterEach(cleanup);

const { UPGRADING, SUCCESS } = DeviceOperateResult;

test.each([
  ['is overtaken by the end of the upgrade', SUCCESS, { result: SUCCESS, rate: 100 }],
  ['is newer than the last report', UPGRADING, { result: UPGRADING, rate: 90 }],
])('an answer about the progress that %s', async (_, reported, shown) => {
  const report = (result: DeviceOperateResult, rate: number) =>
    onDeviceUpgradeProgressPush({ protocolHeader: { sn: 'A' }, protocolData: { list: [{ result, rate }] } });
  report(UPGRADING, 0);
  vi.spyOn(nodes, 'getNodeUpgradeProgress').mockImplementation(async () => {
    report(reported, 80);
    return { code: 0, message: '', data: { list: [{ result: UPGRADING, rate: 90 }] } };
  });
  await fetchUpgradeProgressOnOnline({ sn: 'A', deviceInfo: { sn: 'A', ip: '10.0.0.1' } as DeviceRecord });
  expect(useDeviceMaintainStore.getState().upgradeProgress.A).toMatchObject(shown);
});

test('a device that another controller has let go does not stay occupied by a slow answer from before', async () => {
  const sn = 'SIM30006M';
  const { service } = await startLivePage();
  const { ip } = service.state.devices[sn]?.baseInfo ?? expect.unreachable();
  const readOccupant = () => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.deviceOccupyStatus)?.status;
  const occupy = (occupant: 'otherController' | 'nobody') =>
    service.happen(({ getDevice }) => Object.assign(getDevice(sn), { occupant }));
  occupy('otherController');
  renderHook(useDeviceMaintainOnOffLine);
  await expect.poll(readOccupant).toBe(DeviceOccupant.XServer);

  const answer = service.answer.bind(service);
  const pauses = [300];
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const reply = await answer(command);
    if (command.name === 'GET node/lock' && command.headers.ip === ip) await setTimeout(pauses.pop());
    return reply;
  });
  const report = () =>
    deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag: DeviceReportTag.deviceBaseInfoTag, protocolHeader: { sn } });
  report();
  await expect.poll(() => pauses).toEqual([]);
  occupy('nobody');
  report();
  await expect.poll(readOccupant).toBe(DeviceOccupant.free);
  await setTimeout(400);
  expect(readOccupant()).toBe(DeviceOccupant.free);
});

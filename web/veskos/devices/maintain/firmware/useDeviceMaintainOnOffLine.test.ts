import { expect, test, vi } from 'vitest';
import * as nodes from '../../../api/endpoints/nodeSettings';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { onDeviceUpgradeProgressPush } from '../../../api/stores/taskProgress';
import { DeviceOperateResult } from '../../../foundation/enums/tasks';
import type { DeviceRecord } from '../../../foundation/types/device';
import { fetchUpgradeProgressOnOnline } from './useDeviceMaintainOnOffLine';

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

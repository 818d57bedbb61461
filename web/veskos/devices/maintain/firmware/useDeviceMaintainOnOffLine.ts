import { useEffect, useRef } from 'react';
import { isSuccess } from '../../../api/client/serviceReply';
import { getNodeLock, getNodeUpgradeProgress } from '../../../api/endpoints/nodeSettings';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { isDeviceOnline } from '../../../api/stores/devicePageState';
import { UpgradeProgress } from '../../../api/stores/taskProgress';
import { isRunningTask } from '../../../api/stores/tasks/keepRunningTasks';
import { getDeviceToken } from '../../../device/core/accessToken';
import { deviceManager } from '../../../device/core/DeviceManager';
import { loadSlots } from '../../../device/core/loadSlots';
import { listenToServiceReports } from '../../../device/reports/reportBus';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { DeviceOperateResult, DeviceOperateType } from '../../../foundation/enums/tasks';
import { logger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { PageReport } from '../../../foundation/types/pageReport';
import { getDeviceNodeId, needsVersionBypass, refreshMaintainVersionShared } from './maintainVersion';

/** Brings what the page shows of a device up to date when the device comes back, and when its upgrade has ended. */
export function useDeviceMaintainOnOffLine(): void {
  const devices = useDeviceListStore(({ allDeviceList }) => allDeviceList);
  const online = useRef<ReadonlySet<string>>(new Set());
  useEffect(() => {
    const before = online.current;
    const now = devices.filter(isDeviceOnline);
    online.current = new Set(now.map(({ sn }) => sn));
    for (const device of now) if (!before.has(device.sn)) void onOnline(device);
  }, [devices]);

  useEffect(followOccupants, []);
  useEffect(
    () =>
      useDeviceMaintainStore.subscribe(({ upgradeProgress: now }, { upgradeProgress: before }) => {
        for (const [sn, task] of Object.entries(now)) {
          const hasEnded =
            task.operateType === DeviceOperateType.UPGRADE && task.result === DeviceOperateResult.SUCCESS;
          const device = task !== before[sn] && hasEnded ? readDeviceBaseInfo(sn) : undefined;
          // The other devices are loaded anew as soon as they are free.
          if (device && needsVersionBypass(device)) void refreshMaintainVersionShared(device, { waitInFlight: true });
        }
      }),
    [],
  );
}

/**
 * Follows who works with each device. The report of that is one of the base information, which does not name the new
 * occupant, so the device is asked.
 */
const followOccupants = () =>
  listenToServiceReports({
    [DeviceReportTag.deviceBaseInfoTag]({ protocolHeader }: PageReport) {
      const device = readDeviceBaseInfo(protocolHeader?.sn ?? '');
      if (device && isDeviceOnline(device) && needsVersionBypass(device))
        void loadSlots.use(() => readOccupant(device));
    },
  });

async function readOccupant({ sn }: DeviceRecord): Promise<void> {
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.deviceOccupyStatus]);
  const lock = await getNodeLock({ sn });
  if (isSuccess(lock)) store({ deviceOccupyStatus: lock.data });
}

async function onOnline(device: DeviceRecord): Promise<void> {
  // Only a task of this page counts, as a device also remembers upgrades of long ago.
  const task = useDeviceMaintainStore.getState().upgradeProgress[device.sn];
  if (isRunningTask(task, DeviceOperateType.UPGRADE) || device.status === DeviceBusinessState.underUpgrade) {
    await loadSlots.use(() => fetchUpgradeProgressOnOnline({ sn: device.sn, deviceInfo: device }));
  }
  if (!needsVersionBypass(device)) return;
  // For a device outside the project nothing else is loaded, not even who works with it.
  if (!(await loadSlots.use(() => getDeviceToken(device)))) return;
  await loadSlots.use(() => readOccupant(device));
  // A reading that began before the device went away will fail, so it is not waited for.
  await refreshMaintainVersionShared(device);
}

/** Reports get lost while a device is away, so it is asked how its upgrade stands. */
export async function fetchUpgradeProgressOnOnline(target: { sn: string; deviceInfo?: DeviceRecord }): Promise<void> {
  const { sn, deviceInfo } = target;
  if (!deviceInfo?.ip) {
    logger.warn(`[useDeviceMaintainOnOffLine] 上线拉进度失败，缺少设备信息 sn=${sn}`);
    return;
  }
  const readTask = () => useDeviceMaintainStore.getState().upgradeProgress[sn];
  const before = readTask();
  const reply = await getNodeUpgradeProgress({ nodeId: getDeviceNodeId(deviceInfo) }, { sn });
  if (!isSuccess(reply)) logger.warn(`[useDeviceMaintainOnOffLine] 上线拉升级进度异常 sn=${sn}`, reply);
  if (!isSuccess(reply) || !reply.data?.list?.length) return;
  // The report of the end has overtaken the answer, which may be about the time before it.
  const now = readTask();
  if (now && now !== before && !isRunningTask(now, DeviceOperateType.UPGRADE)) return;
  UpgradeProgress.getInstance().applyUpgradeProgressFromProtocol({ sn }, reply.data);
  logger.info(`[useDeviceMaintainOnOffLine] 上线后已 HTTP 对齐升级进度 sn=${sn}`);
}

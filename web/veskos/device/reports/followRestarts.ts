import { changeProgress, setProgress, useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { isRunningTask } from '../../api/stores/tasks/keepRunningTasks';
import { RestoreFactoryProgress } from '../../api/stores/tasks/RestoreFactoryProgress';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceOperateResult, DeviceOperateType, FactoryResetStatus } from '../../foundation/enums/tasks';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager, givesData } from '../core/DeviceManager';

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;
const { RESET, RESTORE } = DeviceOperateType;

/** How long a restart may take. A device that has not come back after this time has not restarted well. */
const LONGEST_RESTART_MS = 240_000;
/** The progress that is shown while a device restarts. The device only tells that it goes and that it is back. */
const GONE_RATE = 50;

const readTask = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

const show = (sn: string, result: DeviceOperateResult, rate: number) =>
  changeProgress((draft) => setProgress(draft, sn, { operateType: RESET, result, rate }));

/** Shows the restart of a device that has accepted it. The device may have gone before its answer was here. */
export const showRestart = (sn: string) =>
  show(sn, UPGRADING, readDeviceBaseInfo(sn)?.online === DeviceOnlineState.offline ? GONE_RATE : 0);

/**
 * Follows the restarts that the operator has started until the devices are back. A factory reset that a reload of the
 * page has interrupted is taken up again, and one whose end was not reported is no longer shown. Returns a function that
 * stops this.
 */
export function followRestarts(): () => void {
  const limits = new Map<string, ReturnType<typeof setTimeout>>();
  const resets = new Set(Object.keys(useDeviceMaintainStore.getState().upgradeProgress).filter(isResetting));
  /** The devices that were seen at work on their reset, or away. */
  const busyResets = new Set<string>();

  function limit(sn: string): void {
    clearTimeout(limits.get(sn));
    const giveUp = () => isRunningTask(readTask(sn), RESET) && show(sn, ERROR, readTask(sn)?.rate ?? 0);
    limits.set(sn, setTimeout(giveUp, LONGEST_RESTART_MS));
  }

  function onRecord(sn: string, device: DeviceRecord | undefined): void {
    if (resets.has(sn)) takeUpReset(sn, device);
    if (!isResetting(sn)) busyResets.delete(sn);
    else if (!givesData(device)) busyResets.add(sn);
    // The report of the end was lost, as while the service was away.
    else if (busyResets.delete(sn)) RestoreFactoryProgress.getInstance().abandon(sn);
    const task = readTask(sn);
    if (!isRunningTask(task, RESET)) return;
    if (!limits.has(sn)) limit(sn);
    if (device?.online === DeviceOnlineState.offline) show(sn, UPGRADING, GONE_RATE);
    else if (task.rate >= GONE_RATE && givesData(device)) show(sn, SUCCESS, 100);
  }

  /** Takes up a factory reset that was running when the page was reloaded. If it has ended, nothing tells how. */
  function takeUpReset(sn: string, device: DeviceRecord | undefined): void {
    if (!device || device.online === DeviceOnlineState.offline) return;
    resets.delete(sn);
    if (device.status === DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults) {
      const status = FactoryResetStatus.running;
      RestoreFactoryProgress.getInstance().applyRestoreFactoryProgressFromProtocol({ sn }, { status });
    } else RestoreFactoryProgress.getInstance().abandon(sn);
  }

  const stopRecords = deviceManager.watchSection(Key.baseInfo, onRecord);
  const stopTasks = useDeviceMaintainStore.subscribe(({ upgradeProgress: now }, { upgradeProgress: before }) => {
    for (const [sn, task] of Object.entries(now)) {
      const hasBegun = task.rate === 0 || !isRunningTask(before[sn], RESET);
      if (task !== before[sn] && isRunningTask(task, RESET) && hasBegun) limit(sn);
    }
  });
  return () => {
    stopRecords();
    stopTasks();
    for (const timer of limits.values()) clearTimeout(timer);
  };
}

const isResetting = (sn: string) => isRunningTask(readTask(sn), RESTORE);

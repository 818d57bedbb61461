import { isRecord } from '../../../../common/isRecord';
import { DeviceOperateResult, DeviceOperateType } from '../../../foundation/enums/tasks';
import { windowStorage } from '../../../foundation/storage/pageStorage';
import {
  changeProgress,
  type ProgressMap,
  type SubcardUpgradeProgress,
  useDeviceMaintainStore,
} from '../deviceMaintain';

const STORAGE_KEY = 'vesko:running-tasks';

export const isRunningTask = (
  task: SubcardUpgradeProgress | undefined,
  ...types: DeviceOperateType[]
): task is SubcardUpgradeProgress => task?.result === DeviceOperateResult.UPGRADING && types.includes(task.operateType);

const FOLLOWED = [DeviceOperateType.UPGRADE, DeviceOperateType.RESET, DeviceOperateType.RESTORE];

/**
 * Keeps the progress of running work over a reload of the page. A device that is restarting tells nobody what it does,
 * so the page has to remember. Returns a function that stops this.
 */
export function keepRunningTasks(): () => void {
  const kept = readKept();
  changeProgress((draft) => Object.assign(draft, { ...kept, ...draft }));
  return useDeviceMaintainStore.subscribe(({ upgradeProgress: now }, { upgradeProgress: before }) => {
    if (now === before) return;
    const running = Object.entries(now).filter(([, task]) => isRunningTask(task, ...FOLLOWED));
    windowStorage.setItem(STORAGE_KEY, JSON.stringify(Object.fromEntries(running)));
  });
}

function readKept(): ProgressMap {
  try {
    const kept: unknown = JSON.parse(windowStorage.getItem(STORAGE_KEY) ?? '{}');
    return isRecord(kept) ? (kept as unknown as ProgressMap) : {};
  } catch {
    return {};
  }
}

import { useStore } from 'zustand';
import { LogExportProgressOverlay, ProgressOverlay } from '../../../api/loading/ProgressOverlay';
import { useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { isRunningTask } from '../../../api/stores/tasks/keepRunningTasks';
import { DeviceOperateType } from '../../../foundation/enums/tasks';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/** An upgrade or a log export that the operator has begun on this page. */
export interface BegunWork {
  operateType: DeviceOperateType.UPGRADE | DeviceOperateType.LOGEXPORT;
  /** The rows of the devices or cards. */
  keys: readonly string[];
  /** The visit of the page on which it was begun. The details are a visit of their own, and so uncover the table. */
  visit: string;
}

/** Covers the page with the progress of the work that was begun on it, as far as the slowest device has come. */
export function BegunWorkOverlay({ work: { operateType, keys } }: { work: BegunWork }) {
  const formatMessage = useFormatMessage();
  const percent = useStore(useDeviceMaintainStore, ({ upgradeProgress }) => {
    const running = keys.map((key) => upgradeProgress[key]).filter((task) => isRunningTask(task, operateType));
    return running.length > 0 ? Math.min(...running.map(({ rate }) => rate)) : undefined;
  });
  if (percent === undefined) return null;
  if (operateType === DeviceOperateType.LOGEXPORT) return <LogExportProgressOverlay progress={percent} />;
  return <ProgressOverlay percent={percent} progressTips={formatMessage({ id: 'device-upgrading' })} detailBtn />;
}

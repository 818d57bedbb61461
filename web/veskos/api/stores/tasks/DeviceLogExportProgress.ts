import { DeviceOperateResult, DeviceOperateType, LogExportStatus } from '../../../foundation/enums/tasks';
import type { LogExportProgress } from '../../../foundation/types/deviceMaintenance';
import {
  changeProgress,
  type LogExportProgressEntry,
  localLogExportSnListAtom,
  setProgress,
  useDeviceMaintainStore,
} from '../deviceMaintain';

let instance: DeviceLogExportProgress | undefined;

export class DeviceLogExportProgress {
  static getInstance = () => (instance ??= new DeviceLogExportProgress());

  applyDeviceLogExportProgressFromProtocol({ sn }: { sn: string }, { nodeId, progress, status }: LogExportProgress) {
    const hasFailed = status === LogExportStatus.COMPRESS_FAIL;
    // A failed export never reaches 100, and would count as running for good.
    if (progress === 100 || hasFailed) {
      localLogExportSnListAtom.set(localLogExportSnListAtom.get().filter((device) => device.sn !== sn));
    }
    if (status === LogExportStatus.NOT_LOGEXPORT && progress === 0) return;

    const result = hasFailed ? DeviceOperateResult.ERROR : status;
    const rate = Math.max(1, progress);
    changeProgress((draft) => setProgress(draft, sn, { operateType: DeviceOperateType.LOGEXPORT, result, rate }));
    updateDeviceLogExportProgress({ sn, nodeId, progress, status });
  }
}

export function updateDeviceLogExportProgress(entry: LogExportProgressEntry): void {
  useDeviceMaintainStore.setState(({ deviceLogExportProgressInfo: entries }) => ({
    deviceLogExportProgressInfo: entries.some(({ sn }) => sn === entry.sn)
      ? entries.map((old) => (old.sn === entry.sn ? { ...old, ...entry } : old))
      : [...entries, entry],
  }));
}

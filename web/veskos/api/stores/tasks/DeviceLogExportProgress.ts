import {
  DeviceOperateResult,
  DeviceOperateType,
  LogExportStatus,
  WholeLogExportStatus,
} from '../../../foundation/enums/tasks';
import type { LogExportProgress } from '../../../foundation/types/deviceMaintenance';
import { useDeviceDataStore } from '../deviceData';
import {
  changeProgress,
  deviceLogExportProgressAtom,
  type LogExportProgressEntry,
  localLogExportSnListAtom,
  setProgress,
  useDeviceMaintainStore,
} from '../deviceMaintain';

let instance: DeviceLogExportProgress | undefined;

export class DeviceLogExportProgress {
  static getInstance = () => (instance ??= new DeviceLogExportProgress());

  /** Any device of the export that this console has started. */
  private hasFailed = false;

  /** For an export that this console starts. Its end is told once, when the last device is done. */
  begin(snList: readonly string[]): void {
    this.hasFailed = false;
    localLogExportSnListAtom.set(snList.map((sn) => ({ sn })));
  }

  /** For devices that will not report, because their export was refused. */
  refuse(snList: readonly string[]): void {
    const { LOGEXPORT } = DeviceOperateType;
    const refused = snList.filter((sn) => localLogExportSnListAtom.get().some((device) => device.sn === sn));
    changeProgress((draft) => {
      const result = DeviceOperateResult.ERROR;
      for (const sn of refused) setProgress(draft, sn, { operateType: LOGEXPORT, result, rate: 0 });
    });
    for (const sn of refused) this.end(sn, true);
  }

  private end(sn: string, hasFailed: boolean): void {
    const running = localLogExportSnListAtom.get();
    const left = running.filter((device) => device.sn !== sn);
    if (left.length === running.length) return;
    localLogExportSnListAtom.set(left);
    this.hasFailed ||= hasFailed;
    if (left.length > 0) return;
    const status = this.hasFailed ? WholeLogExportStatus.failed : WholeLogExportStatus.finished;
    useDeviceDataStore.setState({ deviceLogExportTotalProgressData: { status } });
  }

  applyDeviceLogExportProgressFromProtocol({ sn }: { sn: string }, { nodeId, progress, status }: LogExportProgress) {
    const hasFailed = status === LogExportStatus.COMPRESS_FAIL;
    // A failed export never reaches 100, and would count as running for good.
    if (progress === 100 || hasFailed) this.end(sn, hasFailed);
    if (status === LogExportStatus.NOT_LOGEXPORT && progress === 0) return;

    const result = hasFailed ? DeviceOperateResult.ERROR : status;
    const rate = Math.max(1, progress);
    changeProgress((draft) => setProgress(draft, sn, { operateType: DeviceOperateType.LOGEXPORT, result, rate }));
    updateDeviceLogExportProgress({ sn, nodeId, progress, status });
  }
}

export function updateDeviceLogExportProgress(entry: LogExportProgressEntry): void {
  deviceLogExportProgressAtom.set(entry);
  useDeviceMaintainStore.setState(({ deviceLogExportProgressInfo: entries }) => ({
    deviceLogExportProgressInfo: entries.some(({ sn }) => sn === entry.sn)
      ? entries.map((old) => (old.sn === entry.sn ? { ...old, ...entry } : old))
      : [...entries, entry],
  }));
}

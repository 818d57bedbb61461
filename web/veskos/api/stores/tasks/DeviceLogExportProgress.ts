import {
  DeviceOperateResult,
  DeviceOperateType,
  LogExportStatus,
  WholeLogExportStatus,
} from '../../../foundation/enums/tasks';
import type { LogExportProgress } from '../../../foundation/types/deviceMaintenance';
import { useDeviceDataStore } from '../deviceData';
import { changeProgress, localLogExportSnListAtom, setProgress, useDeviceMaintainStore } from '../deviceMaintain';
import { isRunningTask } from './keepRunningTasks';

const isOwnExport = (sn: string) => localLogExportSnListAtom.get().some((device) => device.sn === sn);

let instance: DeviceLogExportProgress | undefined;

export class DeviceLogExportProgress {
  static getInstance = () => (instance ??= new DeviceLogExportProgress());

  private newestId = 0;
  /** The exports of this console in which a device has failed. */
  private readonly failedIds = new Set<number | undefined>();

  /** Begins an export of this console, and gives its id. Its end is told once, when its last device is done. */
  begin(snList: readonly string[]): number {
    const exportId = ++this.newestId;
    // Another export may still be running, whose devices stay in the list.
    const others = localLogExportSnListAtom.get().filter(({ sn }) => !snList.includes(sn));
    localLogExportSnListAtom.set([...others, ...snList.map((sn) => ({ sn, exportId }))]);
    return exportId;
  }

  /**
   * Ends an export that was refused, and about which its devices so will not report. Those that were done before may be
   * at another export by now. The reason is told with the failure. When only the answer is missing, whoever reports to be
   * at it goes on.
   */
  refuse(exportId: number, reason?: string, isInDoubt = false): void {
    const { upgradeProgress } = useDeviceMaintainStore.getState();
    const left = localLogExportSnListAtom.get().filter((device) => device.exportId === exportId);
    for (const { sn } of left) {
      if (!isInDoubt || !isRunningTask(upgradeProgress[sn], DeviceOperateType.LOGEXPORT)) this.fail(sn, 0, reason);
    }
  }

  /** Ends the export of a device that has gone, whoever has started it. Such a device will never report its end. */
  abandon(sn: string): void {
    const task = useDeviceMaintainStore.getState().upgradeProgress[sn];
    const running = isRunningTask(task, DeviceOperateType.LOGEXPORT) ? task : undefined;
    if (running || isOwnExport(sn)) this.fail(sn, running?.rate ?? 0);
  }

  private fail(sn: string, rate: number, reason?: string): void {
    const failure = { operateType: DeviceOperateType.LOGEXPORT, result: DeviceOperateResult.ERROR, rate };
    changeProgress((draft) => setProgress(draft, sn, failure));
    this.end(sn, true, reason);
  }

  private end(sn: string, hasFailed: boolean, reason?: string): void {
    const running = localLogExportSnListAtom.get();
    const own = running.find((device) => device.sn === sn);
    if (!own) return;
    const { exportId } = own;
    const left = running.filter((device) => device !== own);
    localLogExportSnListAtom.set(left);
    if (hasFailed) this.failedIds.add(exportId);
    if (left.some((device) => device.exportId === exportId)) return;
    const status = this.failedIds.delete(exportId) ? WholeLogExportStatus.failed : WholeLogExportStatus.finished;
    useDeviceDataStore.setState({ deviceLogExportTotalProgressData: { status, reason } });
  }

  applyDeviceLogExportProgressFromProtocol({ sn }: { sn: string }, { progress, status }: LogExportProgress) {
    const hasFailed = status === LogExportStatus.COMPRESS_FAIL;
    // A failed export ends here too, since it never reaches 100 and would count as running for good.
    if (progress === 100 || hasFailed) this.end(sn, hasFailed);
    if (status === LogExportStatus.NOT_LOGEXPORT && progress === 0) return;

    // A device may still call itself exporting when it tells that all is done.
    const reached = progress === 100 ? DeviceOperateResult.SUCCESS : status;
    const result = hasFailed ? DeviceOperateResult.ERROR : reached;
    const rate = Math.max(1, progress);
    changeProgress((draft) => setProgress(draft, sn, { operateType: DeviceOperateType.LOGEXPORT, result, rate }));
  }
}

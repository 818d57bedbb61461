import { join } from 'node:path';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { LogExportStatus } from '../../../web/veskos/foundation/enums/tasks';
import { toDiskPath } from '../desk/diskPath';
import { requireOnline, workFor } from '../deviceStatus';
import { Refusal, refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { tellProgress } from './tellProgress';

interface LogExport {
  snList: string[];
  exportPath: string;
  fileName?: string;
}

export const LOG_EXPORT_MS = 5000;

/** Exports logs, one file for each device. */
export function exportDeviceLogs(step: Step & { body: LogExport }): void {
  const { snList, exportPath, fileName } = step.body;
  for (const sn of snList) {
    const device = step.getDevice(sn);
    const path = toLogPath(exportPath, `${fileName || 'device'}-${sn}`);

    workFor(step, device, DeviceBusinessState.isInTheCompressedLog, LOG_EXPORT_MS, (then, exporting) => {
      try {
        writeLog(then, path, [requireOnline(exporting)]);
        reportProgress(then, exporting, 100, LogExportStatus.finished);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        reportProgress(then, exporting, 0, LogExportStatus.COMPRESS_FAIL);
      }
    });
    tellProgress(step, device, LOG_EXPORT_MS, (then, exporting, rate) =>
      reportProgress(then, exporting, rate, LogExportStatus.exporting),
    );
  }
}

export function exportSoftwareLog(step: Step, exportPath: string, productName: string): void {
  writeLog(step, toLogPath(exportPath, `${productName || 'software'}-service`), Object.values(step.state.devices));
}

const toLogPath = (exportPath: string, name: string) =>
  /[\\/]/.test(name) ? refuse('the file name must not hold a path') : join(toDiskPath(exportPath), `${name}.log`);

/** Writes the log of devices. Simulated ones keep none, so it only says how they are. */
function writeLog({ machine }: Step, path: string, devices: DeviceState[]): void {
  const time = new Date(machine.now()).toISOString();
  const lines = devices.map(({ baseInfo }) => `${time} ${JSON.stringify(baseInfo)}\n`);
  machine.disk.write(path, Buffer.from(lines.join('')));
}

function reportProgress({ report }: Step, device: DeviceState, progress: number, status: LogExportStatus): void {
  report(device, DeviceReportTag.logExportProgressTag, { nodeId: device.baseInfo.nodeId, progress, status });
}

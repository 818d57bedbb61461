/*
 * Takes the progress that devices report on log exports, factory resets and upgrades, and passes
 * it by serial number to the tracker of that work. Every report is logged first, so one that is
 * then dropped for lack of a serial number or data still leaves a trace. The trackers are single
 * instances that write into the shared maintain store. They are exported again from here along
 * with the helpers for names and busy states.
 */
import type { FactoryResetStatus } from '../../foundation/enums/tasks';
import { reportLogger } from '../../foundation/logging/logger';
import type { LogExportProgress, UpgradeProgressItem } from '../../foundation/types/deviceMaintenance';
import type { PageReport } from '../../foundation/types/pageReport';
import { DeviceLogExportProgress } from './tasks/DeviceLogExportProgress';
import { RestoreFactoryProgress } from './tasks/RestoreFactoryProgress';
import { UpgradeProgress } from './tasks/UpgradeProgress';

export * from './tasks/busyStates';
export * from './tasks/DeviceInspection';
export * from './tasks/DeviceLogExportProgress';
export * from './tasks/deviceName';
export * from './tasks/RestoreFactoryProgress';
export * from './tasks/UpgradeProgress';

export function onLogExportProgressPush(report: PageReport<LogExportProgress>): void {
  reportLogger.info('[ws][logexport]设备日志导出进度推送', report);
  const [sn, data] = [report.protocolHeader?.sn, report.protocolData];
  if (sn && data) DeviceLogExportProgress.getInstance().applyDeviceLogExportProgressFromProtocol({ sn }, data);
}

export function onFactoryResetProgressPush(report: PageReport<{ status?: FactoryResetStatus | null }>): void {
  reportLogger.info('[ws][factory-reset]恢复出厂进度上报', report);
  const [sn, status] = [report.protocolHeader?.sn, report.protocolData?.status];
  // Compares with undefined and null instead of testing for a falsy value, because status 0 is a
  // real one: it says that the reset is running.
  if (!sn || status === undefined || status === null) return;
  RestoreFactoryProgress.getInstance().applyRestoreFactoryProgressFromProtocol({ sn }, { status });
}

export function onDeviceUpgradeProgressPush(report: PageReport<{ list?: readonly UpgradeProgressItem[] }>): void {
  reportLogger.info('[ws][device-upgrade] device upgrade progress report', report);
  const [sn, data] = [report.protocolHeader?.sn, report.protocolData];
  // A report without a list still goes through, and the tracker treats it as an empty one.
  if (sn && data) UpgradeProgress.getInstance().applyUpgradeProgressFromProtocol({ sn }, data);
}

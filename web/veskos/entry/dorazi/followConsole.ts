import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { WsWorker } from '../../device/protocol/WsWorker';
import { consoleReportHandlers } from '../../device/reports/consoleReports';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, listenToServiceReports } from '../../device/reports/reportBus';
import { timecodeReportHandlers } from '../../device/reports/timecodeReports';
import { ConfigManage } from '../../foundation/config/runtimeConfig';

/** Follows what the service reports of the console itself, for a page that knows no device. */
export function followConsole(): void {
  listenToServiceReports({ ...consoleReportHandlers, ...timecodeReportHandlers });
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  wsWorker.on('DATA_REPORT_CHANGE', (report) => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report));
  wsWorker.on('CONNECTION_CHANGE', (isOpen) => serviceConnectionAtom.set({ state: isOpen ? 'connected' : 'lost' }));
}

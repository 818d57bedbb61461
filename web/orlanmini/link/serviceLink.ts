import { WsWorker } from '../../veskos/device/protocol/WsWorker';
import { ConfigManage } from '../../veskos/foundation/config/runtimeConfig';
import type { DeviceReportTag } from '../../veskos/foundation/enums/reportTags';
import { EventBus } from '../../veskos/foundation/instances/EventBus';
import type { PageReport } from '../../veskos/foundation/types/pageReport';

const EVERY_REPORT = 'every report';

const reports = new EventBus<Record<number, PageReport> & { [EVERY_REPORT]: PageReport }>();

/** Calls the handler for each report with this tag, from whichever device. Gives the function that ends it. */
export const onReport = <Data>(tag: DeviceReportTag, handler: (report: PageReport<Data>) => void) =>
  reports.on(tag, (report) => handler(report as PageReport<Data>));

/** Calls the handler for each report, from whichever device. Gives the function that ends it. */
export const onEveryReport = (handler: (report: PageReport) => void) => reports.on(EVERY_REPORT, handler);

/**
 * Opens the connection over which the device service reports, for the life of the page. It is opened again whenever it
 * breaks, and each time the callback is told, because all reports are lost meanwhile.
 */
export function openServiceLink(onConnection: (isOpen: boolean) => void): () => void {
  const socket = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  socket.on('DATA_REPORT_CHANGE', (report) => {
    reports.emit(report.tag ?? 0, report);
    reports.emit(EVERY_REPORT, report);
  });
  socket.on('CONNECTION_CHANGE', onConnection);
  return () => socket.stop();
}

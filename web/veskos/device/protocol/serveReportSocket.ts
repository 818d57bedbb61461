import type { DeviceReport } from '../../../common/frames/index';
import { getReportShape } from '../../api/contract/records/reportShapes';
import { makeWhole, UNUSABLE } from '../../api/contract/records/shape';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { formatTag } from '../../foundation/logging/formatTag';
import { writeTrafficLine } from '../../foundation/logging/logger';
import { createDeviceReportDispatcher } from '../reports/throttles';
import { handleDeviceFrameMessage } from './handleDeviceFrameMessage';
import { logWsPushReport } from './logWsPushReport';
import { HEARTBEAT_TAG, ReportSocket, type Socket } from './ReportSocket';
import { type CallbackMessage, type FromSocketWorker, PortMessageType, type ToSocketWorker } from './socketMessages';

/** How long reports are collected: one frame of the display. They reach the page together, which then draws once. */
const BATCH_MS = 16;
/**
 * From how many reports within one frame on the next are collected for longer. The page draws as much for a few reports
 * as for many, and the operator's hand needs its time as well.
 */
const MANY_REPORTS = 8;
const LONG_BATCH_MS = 50;
const KEY_TAGS: readonly number[] = [
  DeviceReportTag.deskKeyTag,
  DeviceReportTag.miniDeskKeyTag,
  DeviceReportTag.customKeyTag,
];
/**
 * The reports of cuts and takes. They wait for no batch: until the page knows that another operator has switched, a press
 * for the same cue would bring the old look back.
 */
const SWITCH_TAGS: readonly number[] = [DeviceReportTag.vexhubLayerCutTag, DeviceReportTag.screenTakeTag];
/** How long the log of the reports may hold up what arrives meanwhile. */
const LOG_TURN_MS = 2;

/**
 * Does the work of the thread that holds the connection to the service: it hands reports on to the page and to other
 * threads, and sends frames.
 */
export function serveReportSocket(post: (message: FromSocketWorker) => void, createSocket: (url: string) => Socket) {
  const ports: { port: MessagePort; tags: ReadonlySet<number> }[] = [];
  let socket: ReportSocket | undefined;
  let batch: DeviceReport[] = [];
  let batchTimer: ReturnType<typeof setTimeout> | undefined;
  const unlogged: (() => void)[] = [];
  let logTimer: ReturnType<typeof setTimeout> | undefined;

  const log = (message: string, payload?: unknown) => post({ type: PortMessageType.LOG, data: { message, payload } });

  /**
   * Sends the collected reports to the page and goes on collecting for one more interval. The first report after a
   * quiet time is sent at once.
   */
  function sendBatch(): void {
    clearTimeout(batchTimer);
    batchTimer = undefined;
    if (batch.length === 0) return;
    post({ type: PortMessageType.REPORTS, payload: batch, sentAtMs: Date.now() });
    batchTimer = setTimeout(sendBatch, batch.length < MANY_REPORTS ? BATCH_MS : LONG_BATCH_MS);
    batch = [];
  }

  /** Writes the log in short turns, because the next message may be a desk key. */
  function logReports(): void {
    const endMs = performance.now() + LOG_TURN_MS;
    const count = unlogged.findIndex((writeLine) => {
      writeLine();
      return performance.now() > endMs;
    });
    unlogged.splice(0, count < 0 ? unlogged.length : count + 1);
    logTimer = unlogged.length > 0 ? setTimeout(logReports) : undefined;
  }

  function logLater(writeLine: () => void): void {
    unlogged.push(writeLine);
    logTimer ??= setTimeout(logReports);
  }

  const deviceReportDispatcher = createDeviceReportDispatcher((report) => {
    // The collected reports go first, because they count for the key: one may have locked the layer to delete.
    if (KEY_TAGS.includes(report.tag)) sendBatch();
    // Other threads get each report at once. The command worker is one of them, and a desk key must never wait for the
    // page.
    const callback: CallbackMessage = { type: PortMessageType.CALLBACK, payload: report };
    for (const { port, tags } of ports) if (tags.has(report.tag)) port.postMessage(callback);
    batch.push(report);
    if (batchTimer === undefined || SWITCH_TAGS.includes(report.tag)) sendBatch();
    logLater(() => logWsPushReport(report));
  });

  /**
   * Makes the records of a report whole, here where no operator waits. A body that cannot be read is left as it came.
   */
  function takeIn(report: DeviceReport): DeviceReport {
    const shape = getReportShape(report.tag);
    if (!shape || (report.data ?? null) === null) return report;
    const data = makeWhole(shape, report.data, (dropped) =>
      log('[WsWorker] a reported record could not be read', {
        tag: formatTag(report.tag),
        sn: report.header.sn,
        dropped,
      }),
    );
    return data === UNUSABLE ? report : { ...report, data };
  }

  function onReport(report: DeviceReport): void {
    if (report.tag === DeviceReportTag.snapshotProgressTag) log('[objectKeyMergeThrottle] 抓拍进度上报', report);
    if (report.tag !== HEARTBEAT_TAG) deviceReportDispatcher.report(takeIn(report));
  }

  function onState(isOpen: boolean): void {
    sendBatch();
    post({ type: PortMessageType.STATE, payload: { isOpen } });
  }

  function receive({ type, payload }: ToSocketWorker): void {
    if (type === PortMessageType.INIT) {
      socket?.stop();
      socket = new ReportSocket(() => createSocket(payload.wsURL), {
        onMessage: (message) => handleDeviceFrameMessage(message, onReport, log),
        onState,
        onSilence: () => log('[WS] 心跳失败，触发重连'),
      });
    } else if (type === PortMessageType.OPEN_PORT) {
      ports.push({ port: payload.port, tags: new Set(payload.tags) });
    } else if (type === PortMessageType.LOG) {
      for (const line of payload) logLater(() => writeTrafficLine(line));
    } else if (type === PortMessageType.MSG && !socket?.send(payload)) {
      log('[WsWorker] a frame was not sent: there is no connection');
    }
  }

  function stop(): void {
    socket?.stop();
    clearTimeout(batchTimer);
    clearTimeout(logTimer);
    deviceReportDispatcher.clearPendingData();
    for (const { port } of ports) port.close();
  }

  return { receive, stop };
}

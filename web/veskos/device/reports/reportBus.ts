import { CONSOLE_CREATE_SEQ } from '../../foundation/config/requestConstants';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import type { CompanionConsoleState } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { EventBus } from '../../foundation/instances/EventBus';
import type { DeviceKey, OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PageReport } from '../../foundation/types/pageReport';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import type { ReportCause } from './NewestValues';

export const DEVICE_REPORT_CHANNEL = 'device-report';

interface Channels {
  [DEVICE_REPORT_CHANNEL]: PageReport;
  /** The serial numbers of the open project's devices. Sent after their data has gone to the desk. */
  'project-devices': readonly string[];
  'layers-added': { type: 'add'; data: readonly OnDevice<LayerRecord>[] };
  /** These layers of a device are gone. Where a preset has replaced them, others may have their ids already. */
  'layers-deleted': { sn: string; ids: readonly number[]; isReplaced?: boolean };
  /** The presets with these serials are gone, since one of their devices has deleted them. */
  'presets-deleted': readonly number[];
  /** Sent when a reading of the device has brought other layers than the page had. */
  'layers-corrected': { sn: string; shownLayers: readonly LayerRecord[] };
  /** A gesture on what these inputs show begins. A switch ends it, and waits until it is answered. */
  'inputs-changing': { inputs: readonly DeviceKey[]; settled: Promise<boolean>; end(): Promise<boolean> };
  /** A key of the desk has locked its panel, or has let it go. */
  'lock-panel': { enable: OnOff };
  /** The service has told what the desk's companion key shows. */
  'companion-state': { keyStatus: CompanionConsoleState };
  /** The page has another habit of the desk, with which its keys begin anew. */
  'habit-loaded': undefined;
  /** Objects lie on other keys of this small console. */
  'mini-habit': string;
  /** The devices whose feature description was stored. */
  'device-xml-cache': readonly string[];
}

/**
 * The bus on which the page passes on every report from the service. Parts of the page listen to reports through
 * `listenToReports` or `listenToServiceReports`.
 */
export const deviceReportBus = new EventBus<Channels>();

/** A report that has a body and names its device. */
export interface SignedReport<Data> extends PageReport<Data> {
  tag: number;
  protocolHeader: NonNullable<PageReport['protocolHeader']> & { sn: string };
  protocolData: Data;
}

/** The handlers for reports, by tag. Each handler states the type of the body that it expects. */
export type ReportHandlers = { readonly [Tag in DeviceReportTag]?: (report: SignedReport<never>) => unknown };
export type ServiceReportHandlers = { readonly [Tag in DeviceReportTag]?: (report: PageReport<never>) => unknown };

/** Whether a report answers a request of this console, which the page or the command worker has sent. */
export const isOwnReport = (header: PageReport['protocolHeader']) => header?.source === SOURCE_ID;

/** The screens of switches and loads that were given up, by the numbers of their requests. @owner page */
const givenUp = new Map<number, readonly string[]>();

export const noteGivenUp = (seq: number, guids: readonly string[]) => void givenUp.set(seq, guids);

/**
 * Finds the screens of the switch or load that a report answers, if the page has given that up. The device may have carried
 * it out long ago, or only now. So the report does not tell what the device shows.
 */
export const findGivenUp = (header: PageReport['protocolHeader']) =>
  isOwnReport(header) ? givenUp.get(header?.seq ?? 0) : undefined;

/** For so long a report may come once more. Later it is news, since a console may give all requests one number. */
const REPETITION_MS = 3000;

/** The reports of cuts and takes that were heard, with their times. @owner page */
const heardSwitches = new Map<string, number>();

/**
 * Notes the report of a cut or take, and gives whether it only tells once more of one that was noted. It says nothing new
 * then, and what it has ended was ended by the first.
 */
export function noteRepeatedSwitch({ tag, protocolHeader: header, protocolData }: PageReport): boolean {
  const isSwitch = tag === DeviceReportTag.vexhubLayerCutTag || tag === DeviceReportTag.screenTakeTag;
  // What a device does by itself has no number.
  if (!isSwitch || !header?.seq || header.seq < 0) return false;
  const nowMs = performance.now();
  for (const [heard, atMs] of heardSwitches) if (nowMs - atMs > REPETITION_MS) heardSwitches.delete(heard);
  const name = JSON.stringify([tag, header.sn, header.source, header.seq, protocolData]);
  const isHeard = heardSwitches.has(name);
  if (!isHeard) heardSwitches.set(name, nowMs);
  return isHeard;
}

/** The report whose handler is at work. All that changes in the stores meanwhile is what it tells. @owner view */
let underWay: ReportCause | undefined;

export const findReportUnderWay = () => underWay;

function takeIn<Result>(cause: ReportCause, change: () => Result): Result {
  const before = underWay;
  underWay = cause;
  try {
    return change();
  } finally {
    underWay = before;
  }
}

function handle(report: PageReport, handler: ((report: never) => unknown) | undefined): unknown {
  const { tag = 0, protocolHeader: header } = report;
  const by = isOwnReport(header) ? 'this console' : header?.source ? 'another console' : 'nobody';
  // Every screen that is made on a key of the desk has the same number.
  const seq = header?.seq === CONSOLE_CREATE_SEQ ? 0 : (header?.seq ?? 0);
  return takeIn({ tag, seq, by, source: header?.source }, () => handler?.(report as never));
}

/**
 * Draws what a device is about to do for the request of this number. Whatever it reports of that later is newer, and what it
 * reports of earlier requests is older.
 */
export const foretell = (seq: number, draw: () => void): void => takeIn({ tag: 0, seq, by: 'a forecast' }, draw);

/**
 * Gives the number for a request whose values `draw` writes into the stores. Where the page shows something newer by
 * now, the report that will answer the request is out of date already.
 */
export function numberRequest(tag: DeviceReportTag | undefined, draw: () => void): number {
  const seq = tagSequence.next(tag);
  takeIn({ tag: tag ?? 0, seq, by: 'a request' }, draw);
  return seq;
}

/**
 * Draws what a request of this number has changed, once that is answered. It counts like the report of it, which may get
 * lost: where another console has changed the same since, that stays, and the device is asked.
 */
export const drawAnswered = (seq: number, draw: () => void): void => takeIn({ tag: 0, seq, by: 'this console' }, draw);

/** Calls these handlers for reports from any sender, with or without a body. Returns a function that stops this. */
export const listenToServiceReports = (handlers: ServiceReportHandlers) =>
  deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => handle(report, handlers[report.tag as DeviceReportTag]));

/** Calls these handlers for reports with a body from the open project's devices. Returns a function that stops this. */
export const listenToReports = (handlers: ReportHandlers) =>
  deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => {
    const handler = handlers[report.tag as DeviceReportTag];
    if (!handler || (report.protocolData ?? null) === null) return undefined;
    return isDeviceAcceptedForLoading(report.protocolHeader?.sn) ? handle(report, handler) : undefined;
  });

import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import type { DeviceReportTag } from '../../foundation/enums/reportTags';
import { EventBus } from '../../foundation/instances/EventBus';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PageReport } from '../../foundation/types/pageReport';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';

export const DEVICE_REPORT_CHANNEL = 'device-report';

interface Channels {
  [DEVICE_REPORT_CHANNEL]: PageReport;
  /** The serial numbers of the open project, after its data went to the desk. */
  'project-devices': readonly string[];
  'layers-added': { type: 'add'; data: readonly OnDevice<LayerRecord>[] };
  /** A read has found other layers than the reports had left. */
  'layers-corrected': { sn: string; shownLayers: readonly LayerRecord[] };
  /** The devices whose feature description was stored. */
  'device-xml-cache': readonly string[];
}

export const deviceReportBus = new EventBus<Channels>();

export const clearDeviceReportBus = () => deviceReportBus.removeAllListeners();

/** A report that has a body and names its device. */
export interface SignedReport<Data> extends PageReport<Data> {
  tag: number;
  protocolHeader: NonNullable<PageReport['protocolHeader']> & { sn: string };
  protocolData: Data;
}

/** Each handler states the form of its own body. */
export type ReportHandlers = { readonly [Tag in DeviceReportTag]?: (report: SignedReport<never>) => unknown };
export type ServiceReportHandlers = { readonly [Tag in DeviceReportTag]?: (report: PageReport<never>) => unknown };

/** For reports of any sender, with or without a body. Gives the function that ends it. */
export const listenToServiceReports = (handlers: ServiceReportHandlers) =>
  deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) =>
    handlers[report.tag as DeviceReportTag]?.(report as PageReport<never>),
  );

/** For reports with a body from the devices of the open project. Gives the function that ends it. */
export const listenToReports = (handlers: ReportHandlers) =>
  deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => {
    const handler = handlers[report.tag as DeviceReportTag];
    if (!handler || (report.protocolData ?? null) === null) return undefined;
    return isDeviceAcceptedForLoading(report.protocolHeader?.sn) ? handler(report as SignedReport<never>) : undefined;
  });

/** It answers a request of this console, be it of the page or of the command worker. */
export const isOwnReport = (header: PageReport['protocolHeader']) => header?.source === SOURCE_ID;

import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { EventBus } from '../../foundation/instances/EventBus';
import type { PageReport } from '../../foundation/types/pageReport';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from './reportBus';

/** A report that is complete: one without a body or a header is never kept. */
export type LatestReport<Data = unknown> = Required<Pick<PageReport<Data>, 'protocolData' | 'protocolHeader'>>;

const KEPT_TAGS: ReadonlySet<unknown> = new Set([
  // What a device has and does
  ...[Tag.tag040503, Tag.tag050104, Tag.tag05010A, Tag.tag050113, Tag.tag050114, Tag.tag050119, Tag.tag050129],
  ...[Tag.tag050401, Tag.tag050404, Tag.tag050406, Tag.tag050407, Tag.tag050411, Tag.tag050425, Tag.tag05042B],
  // Interfaces, screens, layers and pictures
  ...[Tag.tag06111C, Tag.tag06111D, Tag.tag06111F, Tag.tag061120, Tag.tag071203],
  ...[Tag.layerListDetailTag, Tag.vexhubLayerCutTag, Tag.createLayerTag, Tag.deleteLayerTag],
  ...[Tag.tag081129, Tag.tag081130, Tag.pictureImportTag, Tag.tag090104, Tag.tag090109],
  // The desk and its configuration
  ...[Tag.tag101101, Tag.keysStateTag, Tag.tBarPositionTag, Tag.consoleDiscoveryTag, Tag.tag901301],
  ...[Tag.deskConfigTag, Tag.activeHabitTag, Tag.sharedConfigTag],
  // Media and time code
  ...[Tag.timecodeSettingTag, Tag.timecodeTag],
]);

/** The last reports by tag and then by the sender's serial number. The entry without a number is the newest of all. */
const kept = new Map<Tag, Map<string | undefined, LatestReport>>(); // @owner page

const changes = new EventBus<Record<number, LatestReport>>();

/**
 * Keeps the last report of each of these tags for each device, for views that open later than it came. Gives the
 * function that ends it; what is kept then stays.
 */
export const keepLatestReports = (): (() => void) =>
  deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ tag, protocolData, protocolHeader }) => {
    if (tag === undefined || !KEPT_TAGS.has(tag) || !protocolHeader || (protocolData ?? null) === null) return;
    const report = { protocolData, protocolHeader };
    const ofTag = kept.get(tag) ?? new Map<string | undefined, LatestReport>();
    kept.set(tag, ofTag.set(undefined, report).set(protocolHeader.sn ?? '', report));
    changes.emit(tag, report);
  });

/** Gives the last report of this tag from a device or, without a serial number, from any sender. */
export const readLatestReport = <Data>(tag: Tag, sn?: string) =>
  kept.get(tag)?.get(sn) as LatestReport<Data> | undefined;

/** Calls back with each new report of this tag. Gives the function that ends it. */
export const followLatestReport = <Data>(tag: Tag, listener: (report: LatestReport<Data>) => void): (() => void) =>
  changes.on(tag, listener as (report: LatestReport) => void);

import { DeviceReportTag } from '../../foundation/enums/reportTags';

export { MIDI_FUNCTION_TABLE, type MidiFunctionDef } from './midiFunctions';

/**
 * The reports that change what the desk's keys show and do not wait for the page. The page reads all others, and then
 * sends what has changed.
 */
export const DATA_CHANGE_WS_TAGS = [
  DeviceReportTag.createNormalScreenTag,
  DeviceReportTag.createSuperScreenTag,
] as const;

export type DataChangeReportTag = (typeof DATA_CHANGE_WS_TAGS)[number];

const dataChangeReportTags: ReadonlySet<unknown> = new Set(DATA_CHANGE_WS_TAGS);

export const isDataChangeReportTag = (tag: unknown): tag is DataChangeReportTag => dataChangeReportTags.has(tag);

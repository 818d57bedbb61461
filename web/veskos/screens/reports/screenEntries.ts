import { isRecord } from '../../../common/isRecord';
import { mergeReported, type Patch } from '../../device/reports/mergeReported';
import type { SignedReport } from '../../device/reports/reportBus';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { changeScreenShares } from '../model/changeScreenShares';

/** The part of a report that names a screen, in any of these ways. */
export interface ScreenEntry {
  screenId?: number;
  screenID?: number;
  guid?: string;
  screenGuid?: string;
}

/** A report about screens. Its body is one entry or a list of them. */
export type EntryReport<Fields = unknown> = SignedReport<(ScreenEntry & Fields) | readonly (ScreenEntry & Fields)[]>;

export const entriesOf = <Fields>({ protocolData }: EntryReport<Fields>) =>
  [protocolData].flat().filter(isRecord) as (ScreenEntry & Fields)[];

/**
 * Whether an entry means this share. Every name that it gives must fit. An id says nothing without the device, so the
 * share is the reporter's.
 */
export function namesShare(entry: ScreenEntry, share: DeviceScreenInfo): boolean {
  const guid = entry.screenGuid || entry.guid || undefined;
  const id = entry.screenId ?? entry.screenID;
  return (guid ?? id) !== undefined && (guid ?? share.guid) === share.guid && (id ?? share.screenId) === share.screenId;
}

/** Makes the handler of a report that changes fields of the reporter's shares. What it leaves out stays as it is. */
export const patchShares =
  <Fields>(toPatch: (entry: Fields, share: DeviceScreenInfo) => Patch<DeviceScreenInfo>) =>
  (report: EntryReport<Fields>): void =>
    changeScreenShares(report.protocolHeader.sn, (share) =>
      entriesOf(report)
        .filter((entry) => namesShare(entry, share))
        .reduce((changed, entry) => mergeReported(changed, toPatch(entry, changed)), share),
    );

/** Makes the handler of a report that has the fields under their own names. */
export const copyFields = (...fields: (keyof DeviceScreenInfo)[]) =>
  patchShares((entry: Patch<DeviceScreenInfo>) => Object.fromEntries(fields.map((field) => [field, entry[field]])));

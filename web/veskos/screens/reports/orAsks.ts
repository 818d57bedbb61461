import { readAgain } from '../../device/reports/readReport';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { type EntryReport, entriesOf } from './screenEntries';

/**
 * Makes a handler that also has the screens read when an entry leaves out the very state that the report is about. Some
 * devices leave out what is off, and a wall that moves again must not be shown as frozen.
 */
export const orAsks =
  <Fields>(handle: (report: EntryReport<Fields>) => void, isSilent: (entry: Fields) => boolean) =>
  (report: EntryReport<Fields>): void => {
    handle(report);
    if (entriesOf(report).some(isSilent)) readAgain(report.protocolHeader.sn, DeviceStoreKey.screenList);
  };

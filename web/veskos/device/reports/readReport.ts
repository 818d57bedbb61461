import * as v from 'valibot';
import { formatTag } from '../../foundation/logging/formatTag';
import { reportLogger } from '../../foundation/logging/logger';
import type { SectionValue } from '../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PageReport } from '../../foundation/types/pageReport';
import { deviceManager } from '../core/DeviceManager';
import type { SignedReport } from './reportBus';

export type BodySchema<Body> = v.GenericSchema<unknown, Body>;

/**
 * Makes the schema of a record that is stored as it came. Only the fields that its readers cannot do without are
 * checked.
 */
export function wholeRecord<Fields>(essentials: v.ObjectEntries): BodySchema<Fields> {
  const schema = v.object(essentials);
  return v.custom<Fields>((value) => v.is(schema, value), 'an incomplete record');
}

export const oneOrMany = <Entry>(entry: BodySchema<Entry>): BodySchema<Entry[]> =>
  v.pipe(
    v.unknown(),
    v.transform((body) => [body].flat()),
    v.array(entry),
  );

export const readAgain = (sn: string, key: DeviceStoreKey): void => deviceManager.readAgain(sn, key);

/**
 * Gives the body of a report. The result is undefined when the body has another form than expected, which is also
 * logged.
 */
export function readBody<Body>(schema: BodySchema<Body>, report: PageReport): Body | undefined {
  const { success, output, issues } = v.safeParse(schema, report.protocolData, { abortEarly: true });
  if (success) return output;
  const { tag, protocolHeader } = report;
  reportLogger.warn('[reports] unreadable body', {
    tag: formatTag(tag),
    sn: protocolHeader?.sn,
    field: v.getDotPath(issues[0]),
  });
  return undefined;
}

/**
 * Makes a handler for a report about this section. A body that cannot be read still shows that the section has changed,
 * so the section is then read from the device.
 */
export const aboutSection =
  <Body>(key: DeviceStoreKey, schema: BodySchema<Body>, handle: (sn: string, body: Body, report: PageReport) => void) =>
  (report: SignedReport<unknown>): void => {
    const body = readBody(schema, report);
    if (body === undefined) readAgain(report.protocolHeader.sn, key);
    else handle(report.protocolHeader.sn, body, report);
  };

/** Makes a handler like `aboutSection`, for a report that does nothing but change the section. */
export const changesSection = <Key extends DeviceStoreKey, Body>(
  key: Key,
  schema: BodySchema<Body>,
  change: (old: SectionValue<Key>, body: Body) => SectionValue<Key>,
) => aboutSection(key, schema, (sn, body) => deviceManager.changeDeviceSection(sn, key, (old) => change(old, body)));

/** Makes a handler for a report that belongs to no section. A body that cannot be read has no further consequence. */
export const withBody =
  <Body>(schema: BodySchema<Body>, handle: (body: Body, sn: string) => void) =>
  (report: PageReport): void => {
    const body = readBody(schema, report);
    if (body !== undefined) handle(body, report.protocolHeader?.sn ?? '');
  };

export const logged =
  <Report extends PageReport>(text: string, handle: (report: Report) => void) =>
  (report: Report): void => {
    reportLogger.info(text, { protocolHeader: report.protocolHeader, protocolData: report.protocolData });
    handle(report);
  };

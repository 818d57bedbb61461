import type { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { withChanges } from '../withChanges';
import { getInterface, getSettings } from './lookups';
import { reportInterfaces } from './reportInterfaces';

/** A request to a device. */
export type Asked<Content> = Step & { device: DeviceState; body: Content };

export interface OfInterface {
  interfaceId: number;
}

/** A report that tells one field of the changed interfaces, in place of the whole list. */
type OwnReport = [tag: DeviceReportTag, field: keyof InterfaceRecord];

/** Applies each entry of the request to its interface, and reports. */
export function changeInterfaces<Entry extends OfInterface>(
  step: Asked<Entry[]>,
  change: (record: InterfaceRecord, entry: Entry) => void,
  ownReport?: OwnReport,
): void {
  const { device, body } = step;
  for (const entry of body) change(getInterface(device, entry.interfaceId), entry);
  if (ownReport) {
    const [tag, field] = ownReport;
    const entries = body.map(({ interfaceId }) => ({ interfaceId, [field]: getInterface(device, interfaceId)[field] }));
    step.report(device, tag, entries);
  } else {
    reportInterfaces(step, device);
  }
}

/** Makes the handler of a request whose entries carry a field of the record under its own name. */
export const setField =
  <Field extends keyof InterfaceRecord>(field: Field, tag?: DeviceReportTag) =>
  (step: Asked<(OfInterface & Record<Field, unknown>)[]>) =>
    changeInterfaces(
      step,
      (record, entry) => {
        record[field] = withChanges(getSettings(record, field), entry[field]);
      },
      tag && [tag, field],
    );

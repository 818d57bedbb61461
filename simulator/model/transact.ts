import { current, isDraft, isDraftable, produce } from 'immer';
import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { Cause, Report } from './command';
import type { Machine } from './machine';
import { refuse } from './Refusal';
import type { DeviceState, ServiceState } from './state';

/** One moment of the service: a request, a later stage of its work, or something that happens to a device. */
export interface Step {
  /** A draft, good during this step only. A later stage remembers ids and looks its records up again. */
  state: ServiceState;
  machine: Machine;
  /** For the few reports that repeat the `seq` in their body. */
  cause: Cause;
  /** Refuses an unknown serial number. */
  getDevice(sn: string): DeviceState;
  /** The report carries the request's `seq` and `Source`, and the body as it is now. `null` is the service itself. */
  report(from: DeviceState | null, tag: DeviceReportTag, body: unknown): void;
  /** Long work answers at once and goes on here. Its reports still answer the same request. */
  later(delayMs: number, stage: Stage): void;
}

export type Stage = (step: Step) => void;

export interface Change {
  state: ServiceState;
  cause: Cause;
  reports: Report[];
  stages: { delayMs: number; stage: Stage }[];
}

/** A report that answers no request carries 0. The console throws some reports with -1 away. */
export const UNASKED: Cause = { seq: 0, source: '' };

/** As it would arrive over the wire. */
export const asSent = <T>(value: T): T => JSON.parse(JSON.stringify(value));

/** The same, free of the draft that it was read from. */
export const snapshot = <T>(value: T): T => asSent(withoutDrafts(value) as T);

/** Writing a draft out as text makes a further draft of every record in it, which takes most of a request's time. */
function withoutDrafts(value: unknown): unknown {
  if (isDraft(value)) return current(value);
  if (Array.isArray(value)) return value.map(withoutDrafts);
  if (!isDraftable(value) || Object.isFrozen(value)) return value;
  return Object.fromEntries(Object.entries(value as object).map(([key, one]) => [key, withoutDrafts(one)]));
}

/** Lets a stage write into a draft of the state. One that throws has changed, reported and planned nothing. */
export function transact(state: ServiceState, machine: Machine, cause: Cause, stage: Stage): Change {
  const change: Change = { state, cause, reports: [], stages: [] };
  change.state = produce(state, (draft) => {
    stage({
      state: draft,
      machine,
      cause,
      getDevice: (sn) => (Object.hasOwn(draft.devices, sn) && draft.devices[sn]) || refuse(`no device ${sn}`),
      report: (from, tag, body) => {
        change.reports.push({ tag, header: { sn: from?.baseInfo.sn ?? '', ...cause }, body: snapshot(body) });
      },
      later: (delayMs, next) => {
        change.stages.push({ delayMs, stage: next });
      },
    });
  });
  return change;
}

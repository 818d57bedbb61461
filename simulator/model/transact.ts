import { current, isDraft, isDraftable, produce } from 'immer';
import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { Cause, Report } from './command';
import type { Machine } from './machine';
import { refuse } from './Refusal';
import type { DeviceState, ServiceState } from './state';

/** One moment of the service: a request, a later stage of its work, or something that happens to a device. */
export interface Step {
  /** A draft of the state, good during this step only. A later stage looks its records up again by their ids. */
  state: ServiceState;
  machine: Machine;
  /** The request that the step belongs to, for the few reports that repeat the `seq` in their body. */
  cause: Cause;
  /** Finds a device. Refuses an unknown serial number. */
  getDevice(sn: string): DeviceState;
  /** Sends a report with the request's `seq` and `Source`, and the body as it is now. `null` is the service itself. */
  report(from: DeviceState | null, tag: DeviceReportTag, body: unknown): void;
  /** Plans a later stage of long work, whose request is answered at once. Its reports still answer that request. */
  later(delayMs: number, stage: Stage): void;
}

export type Stage = (step: Step) => void;

export interface Change {
  state: ServiceState;
  cause: Cause;
  reports: Report[];
  stages: { delayMs: number; stage: Stage }[];
}

/** The cause of a report that answers no request. Its `seq` is 0, since the console throws some with -1 away. */
export const UNASKED: Cause = { seq: 0, source: '' };

/** As it would arrive over the wire. */
export const asSent = <T>(value: T): T => JSON.parse(JSON.stringify(value));

/** The same, free of the draft that it was read from. */
export const snapshot = <T>(value: T): T => asSent(withoutDrafts(value) as T);

/** The value without drafts. To write a draft as text makes further ones, which takes most of a request's time. */
export function withoutDrafts(value: unknown): unknown {
  if (isDraft(value)) return current(value);
  if (Array.isArray(value)) return value.map(withoutDrafts);
  if (!isDraftable(value) || Object.isFrozen(value)) return value;
  return Object.fromEntries(Object.entries(value as object).map(([key, one]) => [key, withoutDrafts(one)]));
}

/** Lets a stage write into a draft of the state. A stage that fails has changed, reported and planned nothing. */
export function transact(state: ServiceState, machine: Machine, cause: Cause, stage: Stage): Change {
  const change: Change = { state, cause, reports: [], stages: [] };
  change.state = produce(state, (draft) => {
    stage({
      state: draft,
      machine,
      cause,
      getDevice: (sn) => (Object.hasOwn(draft.devices, sn) && draft.devices[sn]) || refuse(`no device ${sn}`),
      report: (from, tag, body) => {
        change.reports.push({ tag, header: { sn: from?.baseInfo.sn ?? '', ...cause }, body: withoutDrafts(body) });
      },
      later: (delayMs, next) => {
        change.stages.push({ delayMs, stage: next });
      },
    });
  });
  return change;
}

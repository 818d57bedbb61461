import { produce } from 'immer';
import type { Report, SendReport } from './endpoint';
import type { ServiceState } from './state';

export interface Change {
  state: ServiceState;
  reports: Report[];
}

/** As it would arrive over the wire, and free of the draft that it was read from. */
export const snapshot = <T>(value: T): T => JSON.parse(JSON.stringify(value));

/** Lets a step write into a draft of the state and report. A step that throws has changed and reported nothing. */
export function transact(
  state: ServiceState,
  cause: { seq: number; source: string },
  step: (draft: ServiceState, report: SendReport) => void,
): Change {
  const reports: Report[] = [];
  const report: SendReport = ({ baseInfo: { sn } }, tag, body) => {
    reports.push({ tag, header: { sn, ...cause }, body: snapshot(body) });
  };
  return { state: produce(state, (draft) => void step(draft, report)), reports };
}

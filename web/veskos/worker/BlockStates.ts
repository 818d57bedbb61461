import { DeviceBusinessState } from '../foundation/enums/device';
import type { DeviceBlockState } from './modelTypes';

/** How long a report outweighs the page's data. The page always gets the same report within this time. */
export const REPORT_PRECEDENCE_MS = 5000;

/**
 * The state of each device, which decides whether keys may act on it. It comes from reports at once, and later from the
 * page, which also knows what was loaded. Late data from the page must not undo a newer report, and a lost report must
 * not block keys for ever.
 */
export class BlockStates {
  private readonly reported = new Map<string, { state: DeviceBlockState; at: number }>();
  private readonly mirrored = new Map<string, DeviceBlockState>();

  takeReport(state: DeviceBlockState): void {
    this.reported.set(state.sn, { state, at: performance.now() });
  }

  takeMirror(state: DeviceBlockState): void {
    this.mirrored.set(state.sn, state);
  }

  /** Gives the state of a device. An unknown device counts as free. */
  get(sn: string): Required<DeviceBlockState> {
    const report = this.reported.get(sn);
    const isFresh = report && performance.now() - report.at < REPORT_PRECEDENCE_MS;
    const state = isFresh ? report.state : (this.mirrored.get(sn) ?? report?.state);
    return { sn, status: state?.status ?? DeviceBusinessState.businessFree, subStatus: state?.subStatus ?? [] };
  }
}

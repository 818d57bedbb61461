import { setTimeout as delay } from 'node:timers/promises';
import { FaultList } from './faults';
import { applyCommand, findDevice, getEndpointName } from './model/applyCommand';
import { changeCondition, type DeviceCondition } from './model/changeCondition';
import type { Command, Reply, Report, ServiceSettings } from './model/endpoint';
import type { ServiceState } from './model/state';
import type { Change } from './model/transact';

/** Like a device's, reports follow the reply. */
const REPORT_DELAY_MS = 25;

export type Answer = { reply: Reply } | { httpStatus: number } | 'silence' | 'disconnect';

export interface ServiceSurroundings {
  settings: ServiceSettings;
  save(state: ServiceState): void;
  broadcast(report: Report): void;
  warn(line: string): void;
}

/** The model in time: it holds the current state, lets faults meet requests and sends the reports. */
export class SimulatedService {
  readonly faults = new FaultList();
  /** Requests that no endpoint knew, by method and path. */
  readonly unknownRequests = new Set<string>();
  private isStopped = false;

  constructor(
    private current: ServiceState,
    private readonly surroundings: ServiceSurroundings,
  ) {}

  get state(): ServiceState {
    return this.current;
  }

  async answer(command: Command): Promise<Answer> {
    const name = getEndpointName(command);
    const fault = this.faults.take(name, findDevice(this.current, command)?.baseInfo.sn);
    if (fault?.kind === 'drop') return 'silence';
    if (fault?.kind === 'httpStatus') return { httpStatus: fault.status };
    if (fault?.kind === 'refusal')
      return { reply: { code: fault.code, message: fault.message ?? 'refused', data: {} } };
    if (fault?.kind === 'delay') await delay(fault.delayMs, undefined, { ref: false });
    if (fault?.kind === 'disconnect' || this.isStopped) return 'disconnect';

    const { state, reports, reply, isUnknown } = applyCommand(this.current, command, this.surroundings.settings);
    if (isUnknown && !this.unknownRequests.has(name)) {
      this.unknownRequests.add(name);
      this.surroundings.warn(`unknown request ${name}`);
    }
    this.commit({ state, reports: fault?.kind === 'dropReports' ? [] : reports });
    return { reply };
  }

  changeCondition(sn: string, condition: DeviceCondition): void {
    this.commit(changeCondition(this.current, sn, condition));
  }

  stop(): void {
    this.isStopped = true;
  }

  private commit({ state, reports }: Change): void {
    if (state !== this.current) this.surroundings.save(state);
    this.current = state;
    // Timers of equal length fire in the order they were set, which keeps the reports in order.
    for (const report of reports) setTimeout(() => this.surroundings.broadcast(report), REPORT_DELAY_MS).unref();
  }
}

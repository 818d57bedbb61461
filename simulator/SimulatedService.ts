import type { Endpoint } from '../web/veskos/api/contract/endpoint';
import { ENDPOINTS, type EndpointName } from '../web/veskos/api/contract/index';
import { getReportShape } from '../web/veskos/api/contract/records/reportShapes';
import { FaultList } from './faults';
import { applyCommand, findDevice } from './model/applyCommand';
import type { Command, FileReply, Reply, Report } from './model/command';
import type { Incident } from './model/incident';
import { INCIDENTS, type IncidentDetails, type IncidentName } from './model/incidents';
import type { Machine } from './model/machine';
import { LOG_EXPORT_MS } from './model/nodes/logExport';
import { Refusal } from './model/Refusal';
import type { ServiceState } from './model/state';
import { type Change, type Stage, transact, UNASKED } from './model/transact';
import { toSparsest } from './toSparsest';

/** How long after a reply its reports follow, as with a real device. */
export const REPORT_DELAY_MS = 25;

export type Answer =
  | { reply: Reply | FileReply; breaksOff?: 'cutOff' | 'stall' }
  | { httpStatus: number; text: string }
  | 'silence'
  | 'disconnect';

export interface ServiceSurroundings {
  machine: Machine;
  /** Acts later. Actions with equal delays run in the order in which they were set, so reports keep theirs. */
  after(delayMs: number, action: () => void): void;
  save(state: ServiceState): void;
  broadcast(report: Report): void;
  warn(line: string): void;
}

type StateWatcher = (state: ServiceState, before: ServiceState) => void;

/** Runs the model in time: holds the current state, lets faults meet requests, goes on with long work and reports. */
export class SimulatedService {
  readonly faults = new FaultList();
  /** Requests that no endpoint knew, and crashes of the model. Each of them fails a test. */
  readonly complaints = new Set<string>();
  private readonly oddities = new Set<string>();
  private readonly watchers: StateWatcher[] = [];
  private isStopped = false;

  constructor(
    private current: ServiceState,
    private readonly surroundings: ServiceSurroundings,
  ) {}

  /** Whether the service answers nobody, because the simulated console restarts. */
  get isAway(): boolean {
    return this.surroundings.machine.now() < (this.current.consoleSystem.awayUntilMs ?? 0);
  }

  get state(): ServiceState {
    return this.current;
  }

  async answer(command: Command): Promise<Answer> {
    if (this.isAway) return 'disconnect';
    const fault = this.faults.take(command.name, findDevice(this.current, command)?.baseInfo.sn);
    switch (fault?.kind) {
      case 'drop':
        return 'silence';
      case 'disconnect':
        return 'disconnect';
      case 'httpStatus':
        return { httpStatus: fault.status, text: 'injected fault' };
      case 'garbage':
        return { httpStatus: 200, text: '<html>no reply</html>' };
      case 'refusal':
        return { reply: { code: fault.code, message: fault.message ?? 'refused', data: {} } };
      case 'verdict':
        return { reply: { code: 0, message: 'success', data: [{ state: fault.state, interfaces: [] }] } };
      case 'delay':
        await new Promise<void>((resolve) => this.surroundings.after(fault.delayMs, resolve));
    }
    if (this.isStopped) return 'disconnect';

    const isLost = ({ tag }: Report) => fault?.kind === 'dropReports' && (fault.tag ?? tag) === tag;
    const breaksOff = fault?.kind === 'cutOff' || fault?.kind === 'stall' ? fault.kind : undefined;
    const reply = this.wordReply(command.name, this.carryOut(command, isLost));
    // This one request stays open until its work is done.
    if (command.name === 'PUT vexhub/logexport/stream')
      await new Promise<void>((resolve) => this.surroundings.after(LOG_EXPORT_MS, resolve));
    return { reply, breaksOff };
  }

  private wordReply(name: string, reply: Reply | FileReply): Reply | FileReply {
    const shape = (ENDPOINTS[name as EndpointName] as Endpoint | undefined)?.reply?.shape;
    if (!this.faults.isSparse || !shape || !('data' in reply) || reply.code !== 0) return reply;
    return { ...reply, data: toSparsest(shape, reply.data) };
  }

  private wordReport(report: Report): Report {
    const shape = getReportShape(report.tag);
    return this.faults.isSparse && shape ? { ...report, body: toSparsest(shape, report.body) } : report;
  }

  /** Carries a request out, without faults. A device that is left out never hears of it. */
  carryOut(command: Command, isLost?: (report: Report) => boolean, leftOutSn = ''): Reply | FileReply {
    try {
      const { [leftOutSn]: leftOut, ...others } = this.current.devices;
      const heard = leftOut ? { ...this.current, devices: others } : this.current;
      const outcome = applyCommand(heard, command, this.surroundings.machine);
      if (outcome.isUnknown) this.warnOnce(this.complaints, `unknown request ${command.name}`);
      if (outcome.oddity) this.warnOnce(this.oddities, `${command.name} was let pass: ${outcome.oddity}`);
      const { state } = outcome;
      const now = leftOut ? { ...state, devices: { ...this.current.devices, ...state.devices } } : state;
      this.commit({ ...outcome, state: now }, isLost);
      return outcome.reply;
    } catch (error) {
      this.warnOnce(this.complaints, `${command.name} crashed: ${(error as Error).stack}`);
      throw error;
    }
  }

  cause<Name extends IncidentName>(sn: string, name: Name, details: IncidentDetails<Name>): void {
    const happen = INCIDENTS[name] as Incident<unknown>;
    this.happen((step) => happen(step, step.getDevice(sn), details));
  }

  /** Lets something happen that no request has asked for. Fails when it is refused. */
  happen(stage: Stage): void {
    this.commit(transact(this.current, this.surroundings.machine, UNASKED, stage));
  }

  watch(watcher: StateWatcher): void {
    this.watchers.push(watcher);
  }

  stop(): void {
    this.isStopped = true;
  }

  private commit({ state, cause, reports, stages }: Change, isLost?: (report: Report) => boolean): void {
    const { machine, after, save, broadcast } = this.surroundings;
    const before = this.current;
    this.current = state;
    if (state !== before) save(state);

    const copies = reports
      .filter((report) => !isLost?.(report))
      .flatMap((report) => this.faults.takeReportDelaysMs().map((lateMs) => ({ report, lateMs })));
    for (const lateMs of new Set(copies.map((copy) => copy.lateMs))) {
      const together = copies.flatMap((copy) => (copy.lateMs === lateMs ? copy.report : []));
      after(REPORT_DELAY_MS + lateMs, () => {
        for (const report of together) broadcast(this.wordReport(report));
      });
    }
    for (const { delayMs, stage } of stages) {
      after(delayMs, () => {
        if (this.isStopped) return;
        try {
          this.commit(transact(this.current, machine, cause, stage), isLost);
        } catch (error) {
          // A refusal means that what the work was about is gone by now.
          if (!(error instanceof Refusal)) this.warnOnce(this.complaints, `work crashed: ${(error as Error).stack}`);
        }
      });
    }
    // Watchers may report in their turn. What they say follows from the change, so they hear of it last.
    if (state !== before) for (const watcher of this.watchers) watcher(state, before);
  }

  private warnOnce(told: Set<string>, line: string): void {
    if (!told.has(line)) this.surroundings.warn(line);
    told.add(line);
  }
}

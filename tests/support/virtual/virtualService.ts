// The simulated service without a network: requests, reports and ports between threads all go over the virtual clock.
import { vi } from 'vitest';
import type { KeyArea, KeyFace } from '../../../simulator/desk/deskView';
import { KeyLights } from '../../../simulator/desk/KeyLights';
import { SimulatedDesk } from '../../../simulator/desk/SimulatedDesk';
import { localDisk } from '../../../simulator/localDisk';
import { applyCommand, findDevice } from '../../../simulator/model/applyCommand';
import type { Command, Form, Report } from '../../../simulator/model/command';
import type { ServiceState } from '../../../simulator/model/state';
import { REPORT_DELAY_MS, SimulatedService } from '../../../simulator/SimulatedService';
import { DEFAULT_PASSWORD } from '../../../simulator/startSimulator';
import { buildUniformProtocolFrame, createFrameSequence } from '../../../web/common/frames/index';
import { isEqual } from '../../../web/common/isEqual';
import { ENDPOINTS, type EndpointName } from '../../../web/veskos/api/contract/index';
import type { Socket } from '../../../web/veskos/device/protocol/ReportSocket';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import { findCause } from './causes';
import type { Step } from './Stage';
import { files, SMALL_DESK, seedWith } from './virtualSeed';
import { createMessageWay } from './virtualTime';

export const SERVICE_URL = 'http://service';
const PREFIX = `${SERVICE_URL}/vesko/v1/`;
/** How long a request is on its way, and its answer. */
const WAY_MS = 2;
const BEAT_MS = 5000;
/** For how long a connection can stay open without an answer before it breaks. */
const SILENCE_MS = 16_000;
/** Marks the second copy of a request, which the page has not sent. */
const COPY = 'copy';
/** Says when the page has let go of a request. */
const SENT = 'sent-at-ms';
const BEAT = { tag: 0, header: { sn: '', seq: 0, source: '' }, body: {} };

/** The requests that the page sends by itself all the time. They meet only the faults that are meant for them. */
const ROUTINE = /login|assess|lock|resource|video-station/i;

/** Whether such a request only asks, or is sent without a press. */
export const isRoutine = (name: string) => ROUTINE.test(name) || name.startsWith('GET');

/** The kinds of requests that a fault can be meant for. */
const MEETS = {
  command: (name: string) => !isRoutine(name),
  /** What changes anything, also on the service itself. */
  change: (name: string) => !/^GET|login|assess|check|resource/.test(name),
  reading: (name: string) => !ROUTINE.test(name) && name.startsWith('GET'),
  /** One request for all devices of a screen. */
  shared: (name: string) => /vexhub.(screen.(freeze|ftb|pgm-edit|cut|take|tbar)|preset.(apply|create))$/.test(name),
  assessment: (name: string) => name.includes('assess'),
  /** What the keys of the desk are to show. */
  snapshot: (name: string) => name.includes('data-change'),
};
type Meets = keyof typeof MEETS;

export interface NextFault {
  kind:
    | ('slowCommand' | 'slowAnswer' | 'lostAnswer' | 'lostRequest' | 'refusal' | 'tooCostly' | 'halfDone' | 'silence')
    | 'repetition';
  delayMs?: number;
  /** How many requests of the kind go well before. */
  spared?: number;
  /** The device on which a request that is half done changes nothing, without a word. */
  sn?: string;
}

const TOO_COSTLY = JSON.stringify({ code: 0, data: [{ state: AssessCheckResult.resourceOverLimit, interfaces: [] }] });

/** A step of the devices from one state to the next. Work that goes on by itself, such as a take, has no request. */
export interface Change {
  request?: string;
  /** The device to which the request was sent, unless that was for the service. What it passes on may change others. */
  sn?: string;
  isFromOther: boolean;
  /** Whether the request has come twice, and this is the work of its copy. */
  isCopy?: boolean;
  /** When the request was sent. A slow one may come long after that. */
  sentAtMs: number;
  before: ServiceState;
  after: ServiceState;
}

const pause = (ms = 0) => new Promise<void>((resolve) => void setTimeout(resolve, ms));

/** Starts the service with the usual devices of a show, and with these beside them. */
export function startVirtualService(others: readonly string[]) {
  const sockets = new Set<Socket>();
  const nextSeqId = createFrameSequence(0);
  const sendWatchers: ((name: string, body: string) => void)[] = [];
  const arrivalWatchers: ((
    name: string,
    isFromOther: boolean,
    body: unknown,
    sentAtMs: number,
    sn?: string,
  ) => void)[] = [];
  const replyWatchers: ((name: string, isAccepted: boolean, isByFault: boolean, body: string) => void)[] = [];
  const changeWatchers: ((change: Change) => void)[] = [];
  const nextFaults: { meets: Meets; fault: NextFault }[] = [];
  /** The delays of the copies of the next reports. A report without copies is lost. */
  const reportDelaysMs: number[][] = [];
  /** When the last report of each moment comes for the first time. */
  const reportedAtMs = new Map<number, number>();
  const ends = new Set<() => void>();
  let hasRestarted = false;
  let leftOutSn: string | undefined;
  let isStopped = false;

  function send(to: Iterable<Socket>, { tag, header, body }: Omit<Report, 'tag'> & { tag: number }): void {
    const frame = buildUniformProtocolFrame(body, tag, header, nextSeqId());
    if (!frame) return;
    const data = Uint8Array.from(frame).buffer;
    for (const socket of to) socket.onmessage?.call(socket as never, { data } as MessageEvent);
  }
  const machine = { password: DEFAULT_PASSWORD, now: Date.now, disk: localDisk, files };
  const service = new SimulatedService(seedWith(others), {
    machine,
    after: (delayMs, action) => void setTimeout(() => !isStopped && action(), delayMs),
    save: () => {},
    broadcast: (report) => send(sockets, report),
    warn: () => {},
  });
  service.faults.takeReportDelaysMs = () => {
    const [delaysMs, atMs] = [reportDelaysMs.shift() ?? [0], performance.now()];
    // The smallest of no delays is endless, as a report is that never comes.
    const comesAtMs = atMs + REPORT_DELAY_MS + Math.min(...delaysMs);
    reportedAtMs.set(atMs, Math.max(comesAtMs, reportedAtMs.get(atMs) ?? 0));
    return delaysMs;
  };
  const carryOut = service.carryOut.bind(service);
  let underWay: Omit<Change, 'before' | 'after'> | undefined;
  service.carryOut = (command, isLost) => {
    const { name, body, headers } = command;
    const isFromOther = headers.source === 'other';
    const sentAtMs = Number(headers[SENT] ?? performance.now());
    const addressee = findDevice(service.state, command)?.baseInfo.sn;
    if (!headers[COPY]) for (const watch of arrivalWatchers) watch(name, isFromOther, body, sentAtMs, addressee);
    const sn = leftOutSn;
    leftOutSn = undefined;
    const isForDevice = ENDPOINTS[name as EndpointName]?.addressee === 'device';
    underWay = { request: name, isFromOther, isCopy: COPY in headers, sentAtMs };
    if (isForDevice) underWay.sn = addressee;
    // Some requests have an entry for each device.
    const rest = sn && Array.isArray(body) ? body.filter((entry) => entry.sn !== sn) : body;
    const reply = carryOut({ ...command, body: rest }, isLost, sn);
    underWay = undefined;
    return reply;
  };
  service.watch((after, before) => {
    for (const watch of changeWatchers)
      watch({ isFromOther: false, sentAtMs: performance.now(), ...underWay, before, after });
  });
  const desk = new SimulatedDesk(service);
  const keyWatchers: ((area: KeyArea, key: KeyFace) => void)[] = [];
  for (const use of ['press', 'hold'] as const) {
    const useKey = desk[use].bind(desk);
    desk[use] = (area, name) => {
      const key = desk.read().keys[area].find(({ position, label }) => position === name || label === name);
      if (key) for (const watch of keyWatchers) watch(area, key);
      useKey(area, name);
    };
  }
  const moveTbar = desk.moveTbar.bind(desk);
  let leverCause: Step | undefined;
  desk.moveTbar = (percent) => {
    leverCause = findCause();
    moveTbar(percent);
  };
  const smallDesk = new SimulatedDesk(service, SMALL_DESK);
  const keyLights = new KeyLights(service);
  const beat = setInterval(() => send(sockets, BEAT), BEAT_MS);

  function createSocket(): Socket {
    const socket: Socket = {
      binaryType: 'arraybuffer',
      onopen: null,
      onclose: null,
      onerror: null,
      onmessage: null,
      send(frame) {
        setTimeout(() => {
          send([socket], BEAT);
          desk.receive(frame as unknown as Uint8Array);
        }, WAY_MS);
      },
      close: () => void sockets.delete(socket),
    };
    setTimeout(() => {
      if (service.isAway) return socket.onclose?.call(socket as never, {} as CloseEvent);
      sockets.add(socket);
      socket.onopen?.call(socket as never, {} as Event);
      for (const report of keyLights.greet()) send([socket], report);
      if (hasRestarted) setTimeout(() => desk.connect(), WAY_MS);
      hasRestarted = false;
    }, WAY_MS);
    return socket;
  }

  function disconnectAll(): void {
    for (const socket of [...sockets]) {
      sockets.delete(socket);
      socket.onclose?.call(socket as never, {} as CloseEvent);
    }
  }

  function takeFault(name: string): NextFault | undefined {
    const at = nextFaults.findIndex(({ meets, fault }) => {
      if (!MEETS[meets](name)) return false;
      if (!fault.spared) return true;
      fault.spared--;
      return false;
    });
    return at < 0 ? undefined : nextFaults.splice(at, 1)[0]?.fault;
  }

  /** Whether a device lacks something when it does not hear of a request. It may already be as that wants it. */
  function needs(sn: string, command: Command): boolean {
    const { state } = service;
    return !isEqual(applyCommand(state, command, machine).state.devices[sn], state.devices[sn]);
  }

  /** How many commands of the page have no answer yet, with what it asks before them. */
  let unansweredCount = 0;

  async function answer(url: string, init: RequestInit = {}, onCommand: () => void) {
    if (!url.startsWith(PREFIX)) throw new TypeError(`no such server: ${url}`);
    const { pathname, searchParams } = new URL(url);
    const headers = Object.fromEntries(
      Object.entries(init.headers as Record<string, string>).map(([name, value]) => [name.toLowerCase(), value]),
    );
    const method = headers['x-method'] === 'GET' ? 'GET' : init.method;
    const name = `${method} ${pathname.slice('/vesko/v1/'.length).replace(/^\/+/, '')}`;
    // An edit waits for the word whether it is possible.
    if (!isRoutine(name) || (findCause() && MEETS.assessment(name))) onCommand();
    for (const watch of sendWatchers) watch(name, String(init.body ?? ''));

    headers[SENT] = String(performance.now());
    const fault = takeFault(name);
    const told = (isAccepted: boolean, isByFault = false) => {
      for (const watch of replyWatchers) watch(name, isAccepted, isByFault, String(init.body ?? ''));
    };
    await pause(WAY_MS);
    if (fault?.kind === 'slowCommand') await pause(fault.delayMs);
    const isFailing = fault && ['lostRequest', 'refusal', 'tooCostly'].includes(fault.kind);
    if (isFailing) told(false, true);
    if (fault?.kind === 'lostRequest') throw new TypeError('fetch failed');
    if (fault?.kind === 'refusal') return reply(200, 'application/json', '{"code":77,"message":"refused","data":{}}');
    if (fault?.kind === 'tooCostly') return reply(200, 'application/json', TOO_COSTLY);

    const body = typeof init.body === 'string' && init.body ? JSON.parse(init.body) : undefined;
    leftOutSn = fault?.kind === 'halfDone' ? fault.sn : undefined;
    const form = init.body instanceof FormData ? await toForm(init.body) : undefined;
    const request = { name, query: searchParams, headers, body, form };
    const isHalfDone = leftOutSn !== undefined && needs(leftOutSn, request);
    const answered = await service.answer(request);
    if (fault?.kind === 'repetition') await service.answer({ ...request, headers: { ...headers, [COPY]: 'yes' } });
    if (typeof answered === 'object' && 'reply' in answered)
      told(!('code' in answered.reply) || answered.reply.code === 0, isHalfDone);
    if (fault?.kind === 'slowAnswer') await pause(fault.delayMs);
    if (fault?.kind === 'silence') await pause(SILENCE_MS);
    if (fault?.kind === 'lostAnswer' || fault?.kind === 'silence') throw new TypeError('terminated');
    if (answered === 'silence') return new Promise<never>(() => {});
    await pause(WAY_MS);
    if (answered === 'disconnect') throw new TypeError('fetch failed');
    if ('text' in answered) return reply(answered.httpStatus, 'text/html', answered.text);
    if (answered.breaksOff === 'cutOff') throw new TypeError('terminated');
    if (answered.breaksOff) return new Promise<never>(() => {});
    if ('bytes' in answered.reply)
      return reply(200, answered.reply.contentType, Buffer.from(answered.reply.bytes).toString());
    return reply(200, 'application/json', JSON.stringify(answered.reply));
  }
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) => {
    let isCommand = false;
    const end = () => {
      if (isCommand) unansweredCount--;
    };
    const answered = new Promise((resolve, reject) => {
      init?.signal?.addEventListener('abort', () => reject(new DOMException('aborted', 'AbortError')));
      const onCommand = () => {
        isCommand = true;
        unansweredCount++;
      };
      answer(url, init, onCommand).then(resolve, reject);
    });
    answered.then(end, end);
    return answered;
  });

  return {
    service,
    desk,
    smallDesk,
    /** The step that has last moved the lever of the desk. */
    findLeverCause: () => leverCause,
    createSocket,
    disconnectAll,
    /**
     * Ends the service and starts it anew. What its desk shows and moves, it has then forgotten, and the desk tells the
     * page that it is ready.
     */
    restart(awayMs: number): void {
      hasRestarted = true;
      service.happen(({ state }) => {
        state.consoleSystem.awayUntilMs = Date.now() + awayMs;
        Object.assign(state.desk, { businessSnapshot: {}, midiBindings: [] });
      });
      disconnectAll();
    },
    countUnanswered: () => unansweredCount,
    /** Whether the page hears of what comes now, such as a key of the desk. */
    isConnected: () => sockets.size > 0,
    /** Has the next request of this kind meet a fault. */
    meetNext: (meets: Meets, fault: NextFault) => void nextFaults.push({ meets, fault }),
    /** Has each of the next reports come at these moments, for each of its copies one. */
    delayReports: (...delaysMs: number[][]) => void reportDelaysMs.push(...delaysMs),
    /** Whether the next reports miss the page altogether. */
    losesReports: () => reportDelaysMs.some((copies) => copies.length === 0),
    /** When the page has all reports of what the devices did at this moment. It may never get them. */
    findReportedMs: (atMs: number) => reportedAtMs.get(atMs) ?? atMs,
    /** Acts without the faults that wait for the next reports: the keys of a desk are no reports of a change. */
    withoutReportFaults(act: () => void): void {
      const delaysMs = reportDelaysMs.splice(0);
      act();
      reportDelaysMs.push(...delaysMs);
    },
    /** Ends by itself what a fault has begun: after this time, or when all faults are cleared. */
    later(delayMs: number, end: () => void): void {
      const endOnce = () => void (ends.delete(endOnce) && end());
      ends.add(endOnce);
      setTimeout(endOnce, delayMs);
    },
    clearFaults(): void {
      for (const end of [...ends]) end();
      if (service.isAway) service.happen(({ state }) => void Object.assign(state.consoleSystem, { awayUntilMs: 0 }));
      nextFaults.length = 0;
      reportDelaysMs.length = 0;
      service.faults.clear();
    },
    /** Hears of each key of the desk before it is pressed, and what it shows then. */
    onKey: (watch: (area: KeyArea, key: KeyFace) => void) => void keyWatchers.push(watch),
    /** Hears of each request when the page lets go of it. */
    onSend: (watch: (name: string, body: string) => void) => void sendWatchers.push(watch),
    /** Hears of each request when the service is about to carry it out. */
    onArrival: (watch: (typeof arrivalWatchers)[number]) => void arrivalWatchers.push(watch),
    /**
     * Hears whether the service has accepted a request of the page, also when the answer to it will be lost, and whether
     * that is the work of a fault: a refusal, a request that is lost, or a word for what only one of two devices has done.
     */
    onReply: (watch: (typeof replyWatchers)[number]) => void replyWatchers.push(watch),
    /** Hears of each change of the devices. */
    onChange: (watch: (change: Change) => void) => void changeWatchers.push(watch),
    stop(): void {
      isStopped = true;
      clearInterval(beat);
      service.stop();
      disconnectAll();
    },
  };
}

async function toForm(data: FormData): Promise<Form> {
  const form: Form = { fields: {}, files: [] };
  for (const [field, value] of data) {
    if (typeof value === 'string') form.fields[field] = value;
    else {
      const bytes = new Uint8Array(await value.arrayBuffer());
      form.files.push({ field, name: value.name, size: value.size, md5: '', bytes });
    }
  }
  return form;
}

const reply = (status: number, contentType: string, text: string) =>
  ({
    status,
    headers: new Headers({ 'Content-Type': contentType }),
    body: { pipeThrough: () => text },
    text: async () => text,
    blob: async () => new Blob([text]),
  }) as unknown as Response;

class VirtualPort {
  other: VirtualPort | undefined;
  onmessage: ((event: { data: unknown }) => void) | null = null;
  private isClosed = false;
  private readonly send = createMessageWay((data) => !this.isClosed && this.other?.onmessage?.({ data }));

  postMessage(message: unknown): void {
    this.send(structuredClone(message));
  }

  start(): void {}

  close(): void {
    this.isClosed = true;
    if (this.other) this.other.isClosed = true;
  }
}

/** A channel whose messages arrive in the next turn of the virtual clock. */
export class VirtualChannel {
  readonly port1 = new VirtualPort();
  readonly port2 = new VirtualPort();

  constructor() {
    this.port1.other = this.port2;
    this.port2.other = this.port1;
  }
}

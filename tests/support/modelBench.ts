import { expect, onTestFinished, vi } from 'vitest';
import { KeptFiles } from '../../simulator/KeptFiles';
import { localDisk } from '../../simulator/localDisk';
import type { FileReply, Form, Reply, Report } from '../../simulator/model/command';
import type { Crowd } from '../../simulator/model/createSeed';
import { readFirstState } from '../../simulator/model/firstState';
import type { IncidentDetails, IncidentName } from '../../simulator/model/incidents';
import { REPORT_DELAY_MS, SimulatedService } from '../../simulator/SimulatedService';
import { toSparsest } from '../../simulator/toSparsest';
import { isEqual } from '../../web/common/isEqual';
import { toQueryString } from '../../web/veskos/api/client/toQueryString';
import type { Endpoint } from '../../web/veskos/api/contract/endpoint';
import { type Body, type Data, ENDPOINTS, type EndpointName, type Query } from '../../web/veskos/api/contract/index';
import { makeWhole } from '../../web/veskos/api/contract/records/shape';

/** A reply in its sparsest form has to read like the one that says everything. */
function expectReadable(name: EndpointName, data: unknown): void {
  const { reply: { shape } = {} }: Endpoint = ENDPOINTS[name];
  // An empty record only says that the request was heard.
  if (!shape || isEqual(data, {})) return;
  const noteDropped = vi.fn();
  const whole = makeWhole(shape, data, noteDropped);
  expect(whole).toMatchObject(data as object);
  expect(makeWhole(shape, JSON.parse(JSON.stringify(toSparsest(shape, data))), noteDropped)).toEqual(whole);
  expect(noteDropped).not.toHaveBeenCalled();
}

export const PASSWORD = 'secret';

interface BenchRequest<Name extends EndpointName> {
  /** The serial number of the device that the request is for. */
  sn?: string;
  query?: Query<Name>;
  body?: Body<Name>;
  form?: Form;
  seq?: number;
  headers?: Record<string, string>;
}

export const upload = (name: string, bytes = new Uint8Array(10), fields = {}): Form => ({
  fields,
  files: [{ field: 'file', name, size: bytes.length, md5: '', bytes }],
});

/** Starts the simulated service without a network, in a time that passes only when the test says so. */
export function startModel(crowd: Crowd = {}) {
  const files = new KeptFiles();
  const timers: { dueMs: number; action(): void }[] = [];
  const arrived: Report[] = [];
  let nowMs = Date.UTC(2030, 0, 1);

  const service = new SimulatedService(readFirstState('127.0.0', files, crowd), {
    machine: { password: PASSWORD, now: () => nowMs, disk: localDisk, files },
    after: (delayMs, action) => timers.push({ dueMs: nowMs + delayMs, action }),
    save: () => {},
    broadcast: (report) => arrived.push(report),
    warn: () => {},
  });
  onTestFinished(() => expect([...service.complaints]).toEqual([]));

  function device(sn: string) {
    const found = service.state.devices[sn];
    if (!found) throw new Error(`There is no device ${sn}.`);
    return found;
  }

  /** Lets this time pass, and gives the reports of all that happened. */
  function advance(ms: number): Report[] {
    const endMs = nowMs + ms + REPORT_DELAY_MS;
    for (;;) {
      const [next] = timers.sort((a, b) => a.dueMs - b.dueMs);
      if (!next || next.dueMs > endMs) break;
      timers.shift();
      nowMs = next.dueMs;
      next.action();
    }
    nowMs = endMs;
    return arrived.splice(0);
  }

  /** Sends a request. Gives the reply and the reports that follow at once. A download's `data` is its `FileReply`. */
  function send<Name extends EndpointName>(name: Name, request: BenchRequest<Name> = {}) {
    const { sn, query, body, form, seq = 0, headers } = request;
    const address = sn ? { ip: device(sn).baseInfo.ip, port: String(device(sn).baseInfo.port) } : {};
    const answer = service.carryOut({
      name,
      query: new URLSearchParams(toQueryString(query)),
      headers: { ...address, seq: String(seq), source: 'page', ...headers },
      body: body === undefined ? undefined : JSON.parse(JSON.stringify(body)),
      form,
    });
    const { code, message, data }: Reply = 'bytes' in answer ? { code: 0, message: '', data: answer } : answer;
    if (code === 0) expectReadable(name, data);
    return { code, message, data: data as [Data<Name>] extends [Blob] ? FileReply : Data<Name>, reports: advance(0) };
  }

  function cause<Name extends IncidentName>(sn: string, name: Name, details: IncidentDetails<Name>): Report[] {
    service.cause(sn, name, details);
    return advance(0);
  }

  return { service, files, device, advance, send, cause };
}

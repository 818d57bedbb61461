import type { Endpoint } from '../../web/veskos/api/contract/endpoint';
import { ENDPOINTS, type EndpointName } from '../../web/veskos/api/contract/index';
import type { Command, FileReply, Reply } from './command';
import { requireOnline, requireWritable } from './deviceStatus';
import type { Handler, RequestStep } from './handler';
import { HANDLERS } from './handlers';
import type { Machine } from './machine';
import { getToken } from './nodes/login';
import { Refusal, refuse } from './Refusal';
import { readRequest } from './readRequest';
import { type DeviceState, type ServiceState, VIRTUAL_DEVICE_HOST } from './state';
import { type Change, transact, withoutDrafts } from './transact';

const LOGIN: EndpointName = 'POST system/auth/login';

export interface Outcome extends Change {
  reply: Reply | FileReply;
  /** Whether no endpoint knows the request. It was accepted all the same, so that it does not stop the console. */
  isUnknown?: boolean;
  /** How the request differs from a form that is only inferred. It was accepted and changed nothing. */
  oddity?: string;
}

const success = (data: unknown): Reply => ({ code: 0, message: 'success', data: withoutDrafts(data ?? {}) });
const isEndpointName = (name: string): name is EndpointName => Object.hasOwn(ENDPOINTS, name);

/** Applies a request to the whole service in one step. The same state, command and machine give the same outcome. */
export function applyCommand(state: ServiceState, command: Command, machine: Machine): Outcome {
  const { name, headers, form = { fields: {}, files: [] } } = command;
  const cause = { seq: Number(headers.seq) || 0, source: headers.source ?? '' };
  const unchanged: Outcome = { state, cause, reports: [], stages: [], reply: success({}) };
  if (!isEndpointName(name)) return { ...unchanged, isUnknown: true };

  const endpoint: Endpoint = ENDPOINTS[name];
  const handler = HANDLERS[name] as Handler<unknown>;
  const { query, body, flaw } = readRequest(endpoint, command);
  if (flaw && endpoint.isInferred === true) return { ...unchanged, oddity: flaw };

  try {
    if (flaw) refuse(flaw);
    let { reply } = unchanged;
    const change = transact(state, machine, cause, (step) => {
      const device = admit(step.state, command, endpoint, handler);
      const data: unknown = handler({ ...step, query, body, form, headers, device } as RequestStep);
      if (endpoint.reply) reply = endpoint.reply.isFile ? (data as FileReply) : success(data);
    });
    return { ...change, reply };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { ...unchanged, reply: { code: error.code, message: error.message, data: {} } };
  }
}

export function findDevice(state: ServiceState, { headers: { ip, port } }: Command): DeviceState | undefined {
  return Object.values(state.devices).find(({ baseInfo, isVirtual }) =>
    isVirtual && ip === VIRTUAL_DEVICE_HOST
      ? baseInfo.port === Number(port)
      : baseInfo.ip === ip && (!port || baseInfo.port === Number(port)),
  );
}

function admit(state: ServiceState, command: Command, { addressee }: Endpoint, handler: Handler<unknown>) {
  const named = findDevice(state, command);
  // The console names the current device in many requests to the service itself. Its condition does not matter there.
  if (addressee === 'service') return named;

  const device = requireOnline(named ?? refuse('device offline'));
  if (command.name === LOGIN) return device;
  // After a failed login the console goes on without a token. A token of another device is a fault of the caller.
  const { authorization } = command.headers;
  if (authorization && authorization !== getToken(device.baseInfo.sn)) refuse('invalid token');
  return command.name.startsWith('GET ') || handler.isAllowedWhileBusy ? device : requireWritable(device);
}

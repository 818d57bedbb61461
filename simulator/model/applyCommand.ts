import { DEVICE_BLOCKING_STATES, DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { type Command, type Endpoints, Refusal, RefusalCode, type Reply, type ServiceSettings } from './endpoint';
import { getToken, LOGIN, loginEndpoints } from './endpoints/login';
import { nodeEndpoints } from './endpoints/nodes';
import { projectEndpoints } from './endpoints/projects';
import type { DeviceState, ServiceState } from './state';
import { type Change, snapshot, transact } from './transact';

const ENDPOINTS: Endpoints = { ...loginEndpoints, ...nodeEndpoints, ...projectEndpoints };

export interface Outcome extends Change {
  reply: Reply;
  /** No endpoint knows the request. It was accepted all the same, so that it does not stop the console. */
  isUnknown?: boolean;
}

export const getEndpointName = ({ method, path }: Command) => `${method} ${path}`;

const success = (data: unknown): Reply => ({ code: 0, message: 'success', data: snapshot(data ?? {}) });

/** The whole service in one step. It reads no clock and no chance: the same state and command give the same outcome. */
export function applyCommand(state: ServiceState, command: Command, settings: ServiceSettings): Outcome {
  let reply = success({});
  const endpoint = ENDPOINTS[getEndpointName(command)];
  if (!endpoint) return { state, reply, reports: [], isUnknown: true };

  const cause = { seq: Number(command.headers.seq) || 0, source: command.headers.source ?? '' };
  try {
    const change = transact(state, cause, (draft, report) => {
      reply = success(endpoint({ state: draft, command, settings, report, getDevice: () => admit(draft, command) }));
    });
    return { ...change, reply };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { state, reply: { code: error.code, message: error.message, data: {} }, reports: [] };
  }
}

export function findDevice(state: ServiceState, { headers: { ip, port } }: Command): DeviceState | undefined {
  return Object.values(state.devices).find(
    ({ baseInfo }) => baseInfo.ip === ip && (!port || baseInfo.port === Number(port)),
  );
}

function admit(state: ServiceState, command: Command): DeviceState {
  const device = findDevice(state, command);
  if (!device?.baseInfo.online) throw new Refusal('device offline');
  if (getEndpointName(command) === LOGIN) return device;

  // After a failed login the console goes on without a token. One of another device, though, is a fault of the caller.
  const { authorization } = command.headers;
  if (authorization && authorization !== getToken(device.baseInfo.sn)) throw new Refusal('invalid token');
  if (command.method !== 'GET' && DEVICE_BLOCKING_STATES.includes(device.baseInfo.status)) {
    throw new Refusal(`device busy-${DeviceBusinessState.isBusy}`, RefusalCode.busy);
  }
  return device;
}

import { isFault } from '../faults';
import type { DeviceCondition } from '../model/changeCondition';
import { Refusal } from '../model/endpoint';
import type { SimulatedService } from '../SimulatedService';
import type { ReportSockets } from './ReportSockets';

export const CONTROL_PREFIX = '/simulator/';

/** Lets a person or another process do to the simulator what a test does by its methods. */
export function control(service: SimulatedService, sockets: ReportSockets, name: string, body: unknown): unknown {
  const sn = /^PUT devices\/(.+)$/.exec(name)?.[1];
  if (sn) return service.changeCondition(sn, toCondition(body));

  switch (name) {
    case 'GET state':
      return { state: service.state, unknownRequests: [...service.unknownRequests] };
    case 'POST faults':
      if (!isFault(body)) throw new Refusal('this is no fault');
      return service.faults.add(body);
    case 'DELETE faults':
      return service.faults.clear();
    case 'DELETE sockets':
      return sockets.disconnectAll();
    default:
      throw new Refusal(`unknown control request ${name}`);
  }
}

function toCondition(body: unknown): DeviceCondition {
  const { online, status, subStatus } = (body ?? {}) as DeviceCondition;
  const numbers = [
    online ?? 0,
    status ?? 0,
    ...(Array.isArray(subStatus) ? subStatus : [subStatus === undefined ? 0 : null]),
  ];
  if (!numbers.every(Number.isInteger)) throw new Refusal('online and status are numbers, subStatus a list of numbers');
  return { online, status, subStatus };
}

import * as v from 'valibot';
import { FAULT } from '../faults';
import { INCIDENTS, type IncidentName } from '../model/incidents';
import { refuse } from '../model/Refusal';
import type { SimulatedService } from '../SimulatedService';
import type { ReportSockets } from './ReportSockets';

export const CONTROL_PREFIX = '/simulator/';

const isIncident = (name: string): name is IncidentName => Object.hasOwn(INCIDENTS, name);

/** Lets a person or another process do to the simulator what a test does by its methods. */
export function control(service: SimulatedService, sockets: ReportSockets, name: string, body: unknown): unknown {
  const [, sn, incident = ''] = /^POST devices\/([^/]+)\/(.+)$/.exec(name) ?? [];
  if (sn && isIncident(incident)) return service.cause(sn, incident, body as never);

  switch (name) {
    case 'GET state':
      return { state: service.state, complaints: [...service.complaints] };
    case 'POST faults':
      return service.faults.add(v.is(FAULT, body) ? body : refuse('this is no fault'));
    case 'DELETE faults':
      return service.faults.clear();
    case 'DELETE sockets':
      return sockets.disconnectAll();
    default:
      return refuse(`unknown control request ${name}`);
  }
}

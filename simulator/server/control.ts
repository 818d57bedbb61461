/*
 * Turns a method and path such as `POST faults` into a call on the service, the report sockets or
 * the factory, and hands back the result of that call. Incidents on a device are matched first by
 * a pattern, all else by its exact name.
 */
import * as v from 'valibot';
import { FAULT } from '../faults';
import { INCIDENTS, type IncidentName } from '../model/incidents';
import { refuse } from '../model/Refusal';
import type { SimulatedService } from '../SimulatedService';
import type { FactorySystem } from './FactorySystem';
import type { ReportSockets } from './ReportSockets';

export const CONTROL_PREFIX = '/simulator/';

interface Controlled {
  service: SimulatedService;
  sockets: ReportSockets;
  factory: FactorySystem;
}

const FACTORY_REFUSAL = v.object({ refusal: v.optional(v.string()) });

const isIncident = (name: string): name is IncidentName => Object.hasOwn(INCIDENTS, name);

/** Lets a person or another process act on the simulator, as a test does by its methods. */
export function control({ service, sockets, factory }: Controlled, name: string, body: unknown): unknown {
  // `POST devices/A1/x` gives `sn` "A1" and `incident` "x". Without a match `sn` is undefined, and
  // an unknown incident also falls through to the default branch.
  const [, sn, incident = ''] = /^POST devices\/([^/]+)\/(.+)$/.exec(name) ?? [];
  if (sn && isIncident(incident)) return service.cause(sn, incident, body as never);

  switch (name) {
    case 'GET state':
      return { state: service.state, complaints: [...service.complaints] };
    case 'POST faults':
      return service.faults.add(v.is(FAULT, body) ? body : refuse('this is no fault'));
    case 'DELETE faults':
      return service.faults.clear();
    case 'POST factory':
      // A body without `refusal` sets it to undefined, which ends an earlier refusal.
      return Object.assign(factory, { refusal: v.parse(FACTORY_REFUSAL, body).refusal });
    case 'DELETE sockets':
      return sockets.disconnectAll();
    default:
      return refuse(`unknown control request ${name}`);
  }
}

import { type EndpointShape, ofService, ofServiceViaDevice } from '../endpoint';

/** About keys, knobs and levers. The headers may name a small console; any other device means the service's desk. */
export const ofDesk = ofServiceViaDevice;

/** About the console as a machine and what hangs on it. The operator is told of a time-out. */
export const ofConsole = <Shape extends EndpointShape>(shape: Shape) =>
  ofService<Shape>({ client: 'sharedApiClient', ...shape });

/** Without these headers the requests about the desk would be about a small console while the page has entered one. */
export const OWN_DESK = { ip: '127.0.0.1' };

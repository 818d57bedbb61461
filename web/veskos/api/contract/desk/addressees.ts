import { type EndpointShape, ofService, ofServiceViaDevice } from '../endpoint';

/**
 * Makes the entry for a request about keys, knobs and levers. Its headers may name a small console. With any other
 * device the request is about the service's own desk.
 */
export const ofDesk = ofServiceViaDevice;

/**
 * Makes the entry for a request about the console as a machine, or about what is connected to it. The operator is told
 * of a time-out.
 */
export const ofConsole = <Shape extends EndpointShape>(shape: Shape) =>
  ofService<Shape>({ client: 'sharedApiClient', ...shape });

/**
 * The headers that name the service's own desk. Without them, a request would be about a small console while the
 * operator has entered that one.
 */
export const OWN_DESK = { ip: '127.0.0.1' };

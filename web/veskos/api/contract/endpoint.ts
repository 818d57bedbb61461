import type { GenericSchema, InferInput } from 'valibot';

/** The port of every real device. */
export const DEVICE_PORT = 8088;

/** What a client adds to a request is told in `client/httpClients.ts`. */
export type ClientName =
  'apiClient' | 'whitelistApiClient' | 'unboundedApiClient' | 'absoluteUrlClient' | 'sharedApiClient';

/** The type of a reply's `data`. Nothing of it exists at run time but `isFile`. */
export interface Returns<Data> {
  readonly data?: Data;
  readonly isFile?: boolean;
}

/** The parts that a multipart upload must have, by name. */
export interface FormShape {
  fields?: readonly string[];
  files?: readonly string[];
}

export interface EndpointShape {
  client?: ClientName;
  /** Without it the client's own limit holds. 0 is no limit. */
  timeoutMs?: number;
  query?: GenericSchema;
  body?: GenericSchema;
  form?: FormShape;
  reply?: Returns<unknown>;
  /** Power, reset, upgrade, deletion. It goes to the device that the caller names or nowhere. */
  isDestructive?: true;
  /** The form of the request is not confirmed for the real service, so the simulator lets another one pass. */
  isInferred?: true;
}

export interface Endpoint extends EndpointShape {
  /** A device request is passed on to the device of its headers. The service answers the others itself. */
  addressee: 'device' | 'service';
  client: ClientName;
}

/** By method and path below "/vesko/v1/". */
export type EndpointTable = Record<`${'GET' | 'PUT' | 'POST' | 'DELETE'} ${string}`, Endpoint>;

export type QueryOf<Shape> = Shape extends { query: infer Query extends GenericSchema } ? InferInput<Query> : undefined;
export type BodyOf<Shape> = Shape extends { body: infer Body extends GenericSchema } ? InferInput<Body> : undefined;
export type DataOf<Shape> = Shape extends { reply: Returns<infer Data> } ? Data : unknown;

type Entry<Shape, Addressee> = Omit<Shape, 'client'> & { addressee: Addressee; client: ClientName };

export const ofDevice = <Shape extends EndpointShape>(shape: Shape): Entry<Shape, 'device'> => ({
  ...shape,
  addressee: 'device',
  client: shape.client ?? 'apiClient',
});

export const ofService = <Shape extends EndpointShape>(shape: Shape): Entry<Shape, 'service'> => ({
  ...shape,
  addressee: 'service',
  client: shape.client ?? 'whitelistApiClient',
});

/** The service answers it, yet it carries the headers of the current device. */
export const ofServiceViaDevice = <Shape extends EndpointShape>(shape: Shape) =>
  ofService<Shape>({ client: 'apiClient', ...shape });

export const returns = <Data>(): Returns<Data> => ({});

/** The answer is the file itself. Only a refusal comes as a reply record. */
export const returnsFile: Returns<Blob> = { isFile: true };

export function splitEndpointName(name: string): { method: string; path: string } {
  const blank = name.indexOf(' ');
  return { method: name.slice(0, blank), path: name.slice(blank + 1) };
}

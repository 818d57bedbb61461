// The endpoint table lists every request that the device service knows. An entry says who answers the request, what it
// may carry and what comes back. The table gives the request functions their types, and the simulator checks requests
// against it.
import type { GenericSchema, InferInput } from 'valibot';
import { type Defaults, type Shape, toShape } from './records/shape';

/** The port of every real device. Virtual devices have other ports. */
export const DEVICE_PORT = 8088;

/**
 * The clients through which requests are sent. The first leaves it to the caller to name a device, and the last watches
 * for the first byte of the answer.
 */
export type ClientName = 'whitelistApiClient' | 'apiClient' | 'sharedApiClient';

/** The type of a reply's `data`. */
export interface Returns<Data> {
  /** Only carries the type. */
  readonly data?: Data;
  /** By this shape every reply is made whole before anyone sees it. */
  readonly shape?: Shape<Data>;
  readonly isFile?: boolean;
}

/** The parts that a multipart upload must have, by name. */
export interface FormShape {
  fields?: readonly string[];
  files?: readonly string[];
}

/** What an entry of the table says about a request, before its addressee is known. */
export interface EndpointShape {
  client?: ClientName;
  /** The time limit of the request. Without one the client's own limit holds, and 0 is no limit. */
  timeoutMs?: number;
  query?: GenericSchema;
  body?: GenericSchema;
  form?: FormShape;
  reply?: Returns<unknown>;
  /**
   * Whether the request is only inferred: its whole form, or its path alone. Where the form is, the simulator also accepts
   * other ones.
   */
  isInferred?: true | 'path';
}

export interface Endpoint extends EndpointShape {
  /**
   * Who answers the request. The service passes a device request on to the device of its headers, and answers the
   * others itself.
   */
  addressee: 'device' | 'service';
  client: ClientName;
}

/** The entries by method and path. The path is the part after "/vesko/v1/". */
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

/**
 * Makes the entry for a request that the service answers itself, yet that carries the headers of the current device.
 */
export const ofServiceViaDevice = <Shape extends EndpointShape>(shape: Shape) =>
  ofService<Shape>({ client: 'apiClient', ...shape });

/**
 * Describes the data of a reply by its default values. `ANYTHING` lets it pass as it came. A reply that nobody reads
 * has no description.
 */
export const returns = <Data>(defaults: Defaults<Data>): Returns<Data> => ({ shape: toShape(defaults) as Shape<Data> });

/** A reply that is the file itself. Only a refusal comes as a reply record. */
export const returnsFile: Returns<Blob> = { isFile: true };

export function splitEndpointName(name: string): { method: string; path: string } {
  const blank = name.indexOf(' ');
  return { method: name.slice(0, blank), path: name.slice(blank + 1) };
}

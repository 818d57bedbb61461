import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { DeviceState, ServiceState } from './state';

/** A request, free of the way it came. */
export interface Command {
  method: string;
  /** Below "/vesko/v1/". */
  path: string;
  query: Record<string, string>;
  /** Names in lower case. `ip` and `port` name the device. */
  headers: Record<string, string | undefined>;
  body: unknown;
}

export interface Reply {
  code: number;
  message: string;
  data: unknown;
}

export interface Report {
  tag: DeviceReportTag;
  header: { sn: string; seq: number; source: string };
  body: unknown;
}

export interface ServiceSettings {
  password: string;
}

export type SendReport = (device: DeviceState, tag: DeviceReportTag, body: unknown) => void;

export interface EndpointContext {
  /** A draft: the endpoint writes into it, and a refusal throws the writing away. */
  state: ServiceState;
  command: Command;
  settings: ServiceSettings;
  /** The device of the headers. Refuses the request when it is unknown or offline, or too busy for a change. */
  getDevice(): DeviceState;
  /** The report carries the request's `seq` and `Source`, and the body as it is at this moment. */
  report: SendReport;
}

/** Returns the reply's `data`, or throws a `Refusal`. */
export type Endpoint = (context: EndpointContext) => unknown;

/** By method and path, such as "GET node/summary". */
export type Endpoints = Record<string, Endpoint>;

export enum RefusalCode {
  badParameter = 8210,
  busy = 8257,
}

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number = RefusalCode.badParameter,
  ) {
    super(message);
  }
}

/** The text at a path of fields in a body. Anything else there is refused. */
export function requireText(body: unknown, ...path: string[]): string {
  const value = path.reduce((record, field) => (record as Record<string, unknown> | undefined)?.[field], body);
  if (typeof value !== 'string') throw new Refusal(`${path.join('.')} must be a text`);
  return value;
}

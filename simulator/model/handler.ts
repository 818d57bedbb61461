import type { BodyOf, QueryOf, Returns } from '../../web/veskos/api/contract/endpoint';
import type { Command, FileReply, Form } from './command';
import type { DeviceState } from './state';
import type { Step } from './transact';

export interface RequestStep<Shape = unknown> extends Step {
  /** The query of the request. It and the body have passed the endpoint's schemas. The handler may change the body. */
  query: QueryOf<Shape>;
  body: BodyOf<Shape>;
  form: Form;
  headers: Command['headers'];
  /** The device of the headers, which is online and free for the request. The service's own requests may name none. */
  device: Shape extends { addressee: 'device' } ? DeviceState : DeviceState | undefined;
}

/** Returns the reply's `data`, or throws a `Refusal`. */
export type Handler<Shape> = ((
  step: RequestStep<Shape>,
) => Shape extends { reply: Returns<infer Data> } ? Content<Data> : unknown) & { isAllowedWhileBusy?: true };

type Content<Data> = [Data] extends [Blob] ? FileReply : Data;

/** One handler for every endpoint of a table: a missing one, or a reply of another type, does not compile. */
export type Handlers<Table> = { [Name in keyof Table]: Handler<Table[Name]> };

/** Marks a request that a device answers in a blocking state too: one that asks or cancels, but is no GET. */
export const evenWhileBusy = <Run extends (step: never) => unknown>(run: Run): Run =>
  Object.assign(run, { isAllowedWhileBusy: true });

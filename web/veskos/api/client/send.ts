import { tagSequence } from '../../foundation/ids/tagSequence';
import { deviceDirectory, findKnownDevice } from '../../foundation/instances/currentDevice';
import { httpTraceLogger } from '../../foundation/logging/logger';
import { type ClientName, type Endpoint, splitEndpointName } from '../contract/endpoint';
import { type Body, type Data, ENDPOINTS, type EndpointName, type Endpoints, type Query } from '../contract/index';
import type { ChangeName, LayerChangeName } from '../contract/lostAnswers';
import { addressRequest } from './addressRequest';
import { answeredCommands } from './answeredCommands';
import type { ServiceRequestHeaders } from './completeHeaders';
import { type RequestControls, request } from './httpClients';
import {
  type ChangeReply,
  cancelledReply,
  failedReply,
  isSuccess,
  type LayerReply,
  type ServiceReply,
} from './serviceReply';
import { takeInReply } from './takeInReply';

/**
 * Whom a request is for, and how it is sent. The fields that name a device stand beside the others, so the record of a
 * device can be given as it is. A request that the service answers may name none, and then goes to the current device.
 */
export interface RequestOptions extends RequestControls {
  /** The serial number of a listed device. Without such a device nothing is sent. */
  sn?: string;
  /** The address of a device that need not be listed. It counts before the serial number. */
  ip?: string;
  port?: number | string;
  protocol?: string;
  token?: string;
  /** The guid of the screen that the request is about. It is sent as `guid`. */
  screenGuid?: string;
  /** The number of a change. It comes back in the reports that the change causes. */
  seq?: number | null;
  /** Asked just before the request leaves. What is not meant any more counts as cancelled: see `lastingDevice`. */
  isStillMeant?(): boolean;
  /** The time limit of this request. Without one, that of the endpoint table holds. */
  timeoutMs?: number;
  /** Whether a loading display is wanted. */
  isLoading?: boolean;
  /** Further headers. */
  headers?: Pick<ServiceRequestHeaders, 'Content-Type' | 'noSeq' | 'pictureId' | 'PluginType' | 'protocol' | 'Proxy'>;
  /** The client of this request. Without one, that of the endpoint table sends it. */
  client?: ClientName;
}

/** A listed device, with what else its request needs. */
export interface ListedDevice extends RequestOptions {
  sn: string;
}

/** The parts of a form by their names. A list of files repeats its name, and records travel as JSON. */
type Form = Record<string, unknown>;

/** What a request carries: its query, its body, or the parts of its form. */
export type Content<Name extends EndpointName> = Endpoints[Name] extends { form: object }
  ? Endpoints[Name] extends { query: object }
    ? { query: Query<Name>; form: Form }
    : Form
  : Endpoints[Name] extends { query: object }
    ? Query<Name>
    : Body<Name>;

export type Reply<Name extends EndpointName> = Name extends ChangeName
  ? Name extends LayerChangeName
    ? LayerReply<Data<Name>>
    : ChangeReply<Data<Name>>
  : ServiceReply<Data<Name>>;

/** Sends one request of the table. It always resolves with a reply, never rejects and never retries. */
export const send = <Name extends EndpointName>(
  name: Name,
  content: Content<Name> | undefined,
  options: RequestOptions = {},
): Promise<Reply<Name>> => sendTo(name, ENDPOINTS[name], content, options) as Promise<unknown> as Promise<Reply<Name>>;

/** Whom a request to a device is for. Nobody else gets it, so the caller has to say it. */
type Named = { sn: string } | { ip: string };

/** The options of a request. They may be left out where the service answers it. */
type Options<Name extends EndpointName> = Endpoints[Name] extends { addressee: 'device' }
  ? [options: RequestOptions & Named]
  : [options?: RequestOptions];

const join = (fixed?: RequestOptions, given?: RequestOptions): RequestOptions => ({
  ...fixed,
  ...given,
  headers: { ...fixed?.headers, ...given?.headers },
});

/** Makes the function that sends one request of the table, such as `putLayersBorder(layers, { sn, seq })`. */
export const to =
  <Name extends EndpointName>(name: Name, fixed?: RequestOptions) =>
  (content: Content<Name>, ...[options]: Options<Name>) =>
    send(name, content, join(fixed, options));

/** Makes the function for a request that says nothing but whom it is for, such as `getNodeLock({ sn })`. */
export const plain =
  <Name extends EndpointName>(name: Name, fixed?: RequestOptions) =>
  (...[options]: Options<Name>) =>
    send(name, undefined, join(fixed, options));

async function sendTo(
  name: string,
  endpoint: Endpoint,
  content: unknown,
  options: RequestOptions,
): Promise<ServiceReply> {
  const { client = endpoint.client, sn, ip, port, protocol, token, screenGuid, seq, isLoading, ...others } = options;
  const { headers: further, isStillMeant = () => true, ...controls } = others;
  if (!isStillMeant()) return cancelledReply();
  const listed = findKnownDevice(sn);
  const found = ip === undefined ? listed : { ip, port, protocol, token };
  const named = found ?? (sn === undefined ? undefined : {});
  const current = client === 'whitelistApiClient' ? undefined : deviceDirectory.getCurrentDevice();
  const address = addressRequest(endpoint, named, current);
  if (!address) {
    httpTraceLogger.error('[HTTP] not sent: the address of its device is unknown', { name, sn, screenGuid });
    return failedReply('device address unknown');
  }

  const headers: ServiceRequestHeaders = {
    ...address,
    ...(screenGuid !== undefined && { guid: screenGuid, modelId: listed?.modelId }),
    ...(seq && { seq }),
    isLoading,
    ...further,
  };
  // Only by its number can the reports of a change be told from those of a later one.
  const isChange = !name.startsWith('GET');
  if (isChange && !headers.seq) headers.seq = tagSequence.next();

  const { query, body } = place(endpoint, content);
  const reply = await request(client, {
    ...controls,
    ...splitEndpointName(name),
    query,
    body,
    headers,
    timeoutMs: options.timeoutMs ?? endpoint.timeoutMs,
    isFile: endpoint.reply?.isFile,
  });
  if (isSuccess(reply) && isChange && !options.isRoutine) {
    answeredCommands.emit('answered', { name, seq: Number(headers.seq), ip: found?.ip, port: found?.port, body });
  }
  if (!isSuccess(reply) && reply.isUnanswered && !isChange) return { ...reply, isOfReading: true };
  return takeInReply(endpoint, reply, (dropped) =>
    httpTraceLogger.warn('[HTTP] a record could not be read', { name, ip: headers.ip, dropped }),
  );
}

/** Finds the place of the content. The endpoint table says it, since a change may have a query, and a GET a body. */
function place({ query, form }: Endpoint, content: unknown): { query?: unknown; body?: unknown } {
  if (query && form) {
    const parts = content as { query: unknown; form: Form };
    return { query: parts.query, body: toForm(parts.form) };
  }
  if (query) return { query: content };
  return { body: form ? toForm(content as Form) : content };
}

function toForm(parts: Form): FormData {
  const form = new FormData();
  for (const [name, part] of Object.entries(parts)) {
    const files = [part].flat();
    if (files.every((file) => file instanceof Blob)) for (const file of files) form.append(name, file);
    else form.append(name, typeof part === 'string' ? part : JSON.stringify(part));
  }
  return form;
}

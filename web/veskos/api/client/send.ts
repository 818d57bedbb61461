import { tagSequence } from '../../foundation/ids/tagSequence';
import { httpTraceLogger } from '../../foundation/logging/logger';
import { type ClientName, type Endpoint, splitEndpointName } from '../contract/endpoint';
import { type Body, type Data, ENDPOINTS, type EndpointName, type Endpoints, type Query } from '../contract/index';
import type { ChangeName, LayerChangeName } from '../contract/lostAnswers';
import { answeredCommands } from './answeredCommands';
import {
  type DeviceRequestHeaders,
  deviceHeaders,
  getDeviceRequestHeadersOf,
  resolveScreenExtraReqParams,
  type ServiceRequestHeaders,
} from './deviceHeaders';
import { type RequestControls, request } from './httpClients';
import { type ChangeReply, failedReply, isSuccess, type LayerReply, type ServiceReply } from './serviceReply';
import { takeInReply } from './takeInReply';

/** The options of any request, beside its content. */
export interface RequestOptions extends RequestControls {
  seq?: number | null;
  /** The time limit of this request. Without one, that of the endpoint table holds. */
  timeoutMs?: number;
}

/**
 * A listed device by its serial number, with what else its request needs. Every request function for devices takes it,
 * in the place of an address or header record or as its last argument. Without such a device nothing is sent.
 */
export interface ListedDevice extends RequestOptions {
  sn: string;
  /** Excluded here, because a record with an address is one of the other kind. */
  ip?: undefined;
}

export type DeviceTarget = DeviceRequestHeaders | ListedDevice;
export type HeaderTarget = ServiceRequestHeaders | ListedDevice;

/** The ways to name a device. A request without any goes to the current device, if its client addresses devices. */
export interface Addressing {
  target?: DeviceTarget;
  /** A listed device. The request fails when there is none with this serial number. */
  sn?: string;
  /** The guid of the screen. It is sent as `guid`, with the headers of the device that holds the screen. */
  screenGuid?: string;
  /** Further headers, which replace all others of the same name. */
  headers?: HeaderTarget;
}

/**
 * The last argument of a function whose request can do harm on a wrong device. Left out, it means the current device.
 * When it is given but has no value, as after a look-up that found nothing, it means no device, and nothing is sent.
 */
export type Target<Named = DeviceTarget> = [] | [named: Named | undefined];

export const onlyTo = (...named: Target): Addressing => (named.length === 0 ? {} : { target: named[0] ?? {} });

interface CommonOptions extends Addressing, RequestOptions {
  /** The client of this request. Without one, that of the endpoint table sends it. */
  client?: ClientName;
  /** Another server than the service, with its prefix and a slash at the end. */
  baseUrl?: string;
}

/** A query may be left out when all its fields may, a body only when the endpoint has none. */
type Content<Name extends EndpointName> = (object extends Query<Name>
  ? { query?: Query<Name> }
  : undefined extends Query<Name>
    ? { query?: Query<Name> }
    : { query: Query<Name> }) &
  (Endpoints[Name] extends { form: object }
    ? { body: FormData }
    : undefined extends Body<Name>
      ? { body?: Body<Name> }
      : { body: Body<Name> });

export type SendOptions<Name extends EndpointName> = CommonOptions & Content<Name>;
export type Reply<Name extends EndpointName> = Name extends ChangeName
  ? Name extends LayerChangeName
    ? LayerReply<Data<Name>>
    : ChangeReply<Data<Name>>
  : ServiceReply<Data<Name>>;

/** Sends one request of the table. It always resolves with a reply, never rejects and never retries. */
export function send<Name extends EndpointName>(
  name: Name,
  ...[options]: object extends Content<Name> ? [options?: SendOptions<Name>] : [options: SendOptions<Name>]
): Promise<Reply<Name>> {
  return sendTo(name, ENDPOINTS[name], options ?? {}) as Promise<unknown> as Promise<Reply<Name>>;
}

interface GivenOptions extends CommonOptions {
  query?: unknown;
  body?: unknown;
}

type PlainOptions = GivenOptions & { target?: DeviceRequestHeaders; headers?: ServiceRequestHeaders };

const isListed = (named: DeviceTarget | HeaderTarget | undefined): named is ListedDevice =>
  named !== undefined && 'sn' in named && named.ip === undefined;

/** Takes the options out of a listed device. They count as if the caller had given them beside it. */
const unpack = ({ target, headers, ...options }: GivenOptions): PlainOptions => ({
  ...options,
  ...(isListed(target) ? target : { target }),
  ...(isListed(headers) ? headers : { headers }),
});

async function sendTo(name: string, endpoint: Endpoint, given: GivenOptions): Promise<ServiceReply> {
  const options = unpack(given);
  const { target, sn, screenGuid, headers: givenHeaders, seq, client = endpoint.client, ...passedOn } = options;
  const headers: ServiceRequestHeaders = {
    ...('seq' in options && { seq: seq ?? 0 }),
    ...(target && deviceHeaders(target)),
    ...(sn !== undefined && getDeviceRequestHeadersOf({ sn })),
    ...(screenGuid !== undefined && { guid: screenGuid, ...resolveScreenExtraReqParams(screenGuid, sn) }),
    ...givenHeaders,
  };

  // A device that was not found gets nothing. Ids repeat, so on the current device this would hit something else.
  const namesDevice = target !== undefined || screenGuid !== undefined || 'ip' in headers || 'port' in headers;
  const isBound = sn !== undefined || (namesDevice && endpoint.isDestructive && endpoint.addressee === 'device');
  if (isBound && !(headers.ip && headers.port)) {
    httpTraceLogger.error('[HTTP] not sent: the address of its device is unknown', { name, sn, screenGuid });
    return failedReply('device address unknown');
  }

  // Only by its number can the reports of a change be told from those of a later one.
  const isChange = !name.startsWith('GET');
  if (isChange && !headers.seq) headers.seq = tagSequence.next();

  const reply = await request(client, {
    ...passedOn,
    ...splitEndpointName(name),
    headers,
    timeoutMs: options.timeoutMs ?? endpoint.timeoutMs,
    isFile: endpoint.reply?.isFile,
    isBound,
  });
  if (isSuccess(reply) && isChange && !options.isRoutine) {
    const { ip, port } = headers;
    answeredCommands.emit('answered', { name, seq: Number(headers.seq), ip, port, body: options.body });
  }
  return takeInReply(endpoint, reply, (dropped) =>
    httpTraceLogger.warn('[HTTP] a record could not be read', { name, ip: headers.ip, dropped }),
  );
}

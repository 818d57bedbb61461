import { isTokenRefusal, type ServiceReply, toReply } from '../api/client/serviceReply';
import { takeInReply } from '../api/client/takeInReply';
import { toQueryString } from '../api/client/toQueryString';
import { type TransferResult, transfer } from '../api/client/transfer';
import { type Endpoint, splitEndpointName } from '../api/contract/endpoint';
import { type Body, type Data, ENDPOINTS, type EndpointName, type Query } from '../api/contract/index';
import { CLIENT_TYPE_HEADER } from '../foundation/config/requestConstants';
import { ReplyCode } from '../foundation/enums/replyCodes';
import { randomUuid } from '../foundation/ids/random';
import type { BizDataModel } from './businessModel';
import type { DeviceHeader } from './modelTypes';
import { type WorkerInit, type WorkerLogLevel, WorkerMessageType } from './protocol';

export const WORKER_FETCH_TIMEOUT_MS = 3000;
/** How much longer than the service the worker waits for a device. The service itself gives up first. */
export const ABORT_MARGIN_MS = 3000;

const CONFIG_FILE_PATH = 'node/config-file';

export interface WorkerRequestHeaders extends Partial<DeviceHeader> {
  Authorization?: string;
  Source?: string;
  seq?: number | string;
  Proxy?: number | string;
  'Cache-Control'?: string;
  'Content-Type'?: string;
}

export interface FetchOptions<Name extends EndpointName> {
  body?: Body<Name>;
  query?: Query<Name>;
  /** The serial number of a listed device. Without it or an address, the request goes to the current device. */
  sn?: string;
  headers?: WorkerRequestHeaders;
  /** The time-out in milliseconds, if it differs from that in the table of endpoints. */
  timeout?: number;
}

export interface WorkerResponse<Content = unknown> {
  status: number;
  data: ServiceReply<Content>;
  /** The contents of a configuration file, which are passed on unread. Other requests have none. */
  file?: string | Blob;
}

export const isAccepted = ({ status, data }: WorkerResponse) => status === 200 && data.code === ReplyCode.success;

type SentHeaders = Record<string, string>;

/** Sends the command worker's requests to the device service. It never repeats a request. */
export class WebWorkerFetch {
  private settings: WorkerInit | undefined;
  /** The number of the newest request. Page and worker tell each other theirs, so that a later request has a higher one. */
  private newestRequest = 0;

  constructor(private readonly model: BizDataModel) {}

  init(settings: WorkerInit): void {
    this.settings = { ...settings, sourceId: settings.sourceId || this.settings?.sourceId };
  }

  noteRequest(number: number): void {
    this.newestRequest = Math.max(this.newestRequest, number);
  }

  /** The id that marks the requests of this page. It comes back as `source` in the reports that they cause. */
  get sourceId(): string | undefined {
    return this.settings?.sourceId;
  }

  /** Sends a request. Resolves with every answer, also a refusal. Rejects without an answer or with invalid JSON. */
  async fetch<Name extends EndpointName>(
    name: Name,
    options: FetchOptions<Name> = {},
  ): Promise<WorkerResponse<Data<Name>>> {
    if (!this.settings) throw new Error('WebWorkerFetch not initialized');
    const { method, path } = splitEndpointName(name);
    const endpoint: Endpoint = ENDPOINTS[name];
    const timeoutMs = options.timeout || endpoint.timeoutMs || WORKER_FETCH_TIMEOUT_MS;
    const seq = method === 'GET' ? undefined : ++this.newestRequest;
    if (seq) this.model.postToPage({ type: WorkerMessageType.RequestNumbered, payload: seq });
    const headers = this.completeHeaders({ seq, ...this.address(options) }, this.settings, timeoutMs);
    const url = this.settings.baseURL + path + toQueryString(options.query);
    const isFile = path.includes(CONFIG_FILE_PATH);
    const body = method === 'GET' ? undefined : JSON.stringify(options.body ?? {});

    const startedAt = performance.now();
    const limitMs = timeoutMs + ABORT_MARGIN_MS;
    const answer = transfer({ method, url, headers, body, isFile, limitMs });
    const { ip = '', port = '', Requestid } = headers;
    this.log('info', `[REQ][<${ip}:${port}><Requestid:${Requestid}><${method}><${path}><seq:${headers.seq ?? ''}>]`);

    const result = await answer;
    const status = result.outcome === 'answered' ? result.status : '';
    if (isFile && result.outcome === 'answered') {
      return { status: result.status, data: {}, file: result.content } as WorkerResponse<Data<Name>>;
    }
    const durationMs = Math.round(performance.now() - startedAt);
    const head = `[RESP][<${ip}><${status}><Requestid:${Requestid}><${url}><time:${durationMs}ms>`;
    try {
      const answered = readResponse(result);
      const data = takeInReply(endpoint, answered.data, (dropped) =>
        this.log('error', `${head}<unreadable record: ${JSON.stringify(dropped)}>]`),
      );
      const response = { ...answered, data };
      const text = JSON.stringify(response.data);
      if (isAccepted(response)) this.log('info', `${head}<message:${text}>]`);
      else this.log('error', `${head}<response: <${text}>]`);
      if (headers.Authorization && isTokenRefusal(response.data)) {
        this.model.postToPage({ type: WorkerMessageType.TokenRefused, payload: { token: headers.Authorization } });
      }
      return response as WorkerResponse<Data<Name>>;
    } catch (error) {
      this.log('error', `${head}<response: <{}>]`);
      throw error;
    }
  }

  /**
   * Adds the address of the device to the headers. A request for an unknown device fails, because its ids would name
   * other things on the current device.
   */
  private address({ sn, headers }: Pick<FetchOptions<EndpointName>, 'sn' | 'headers'>): WorkerRequestHeaders {
    const { Authorization, ...given } = { ...(sn !== undefined && this.model.getDeviceHeader(sn)), ...headers };
    const namesDevice = 'ip' in given || 'port' in given;
    if (namesDevice && !given.ip && !given.port) throw new Error('device address unknown');

    const current = this.model.getDeviceHeader(this.model.getDevice()?.sn);
    const isCurrent = !namesDevice || (given.ip === current.ip && Number(given.port ?? current.port) === current.port);
    return {
      ...given,
      ...(!namesDevice && { ip: current.ip, port: current.port }),
      protocol: given.protocol || current.protocol,
      // Two spellings at once would be joined into one bad value. A token is sent only to its own device.
      authorization: Authorization || given.authorization || (isCurrent ? current.authorization : undefined),
    };
  }

  private completeHeaders(given: WorkerRequestHeaders, settings: WorkerInit, timeoutMs: number): SentHeaders {
    const { authorization, ...others } = given;
    const all = {
      'Cache-Control': 'no-cache',
      'Content-Type': 'application/json',
      ...others,
      Authorization: authorization,
      Source: given.Source ?? settings.sourceId,
      Requestid: randomUuid(),
      ClientType: settings.clientType ?? 0,
      [CLIENT_TYPE_HEADER]: settings.runtime ?? '',
      timeout: timeoutMs,
    };
    const headers: SentHeaders = {};
    for (const [name, value] of Object.entries(all)) if (value !== undefined) headers[name] = String(value);
    return headers;
  }

  private log(type: WorkerLogLevel, data: string): void {
    this.model.postToPage({ type: WorkerMessageType.HttpLogger, payload: { type, data } });
  }
}

function readResponse(result: TransferResult): WorkerResponse {
  if (result.outcome === 'timedOut') throw new Error(`no answer within ${result.limitMs} ms`);
  if (result.outcome !== 'answered') throw new Error(result.outcome === 'broken' ? result.reason : result.outcome);
  const data = toReply(JSON.parse(String(result.content) || '{}'));
  if (!data) throw new Error('the answer is no reply');
  return { status: result.status, data };
}

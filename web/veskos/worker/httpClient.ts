import { addressRequest } from '../api/client/addressRequest';
import type { Reply } from '../api/client/send';
import { failedReply, isSuccess, isTokenRefusal, type ServiceReply } from '../api/client/serviceReply';
import { takeInReply } from '../api/client/takeInReply';
import { transfer } from '../api/client/transfer';
import { readReply, toWire } from '../api/client/wire';
import { type Endpoint, splitEndpointName } from '../api/contract/endpoint';
import { type Body, ENDPOINTS, type EndpointName } from '../api/contract/index';
import { CLIENT_TYPE_HEADER } from '../foundation/config/requestConstants';
import { randomUuid } from '../foundation/ids/random';
import type { BizDataModel } from './businessModel';
import { type WorkerInit, type WorkerLogLevel, WorkerMessageType } from './protocol';

export const WORKER_FETCH_TIMEOUT_MS = 3000;
/** How much longer than the service the worker waits for a device. The service itself gives up first. */
export const ABORT_MARGIN_MS = 3000;

export interface WorkerRequestHeaders {
  ip?: string;
  port?: number;
  protocol?: string;
  authorization?: string;
  seq?: number;
  Proxy?: number;
}

export interface FetchOptions<Name extends EndpointName> {
  body?: Body<Name>;
  /** The address of whom the request is about. Without one, that is the current device. */
  headers?: WorkerRequestHeaders;
  /** The time-out in milliseconds, if it differs from that in the table of endpoints. */
  timeout?: number;
}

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

  /** Sends a request. It always resolves with a reply, also when none came. */
  async send<Name extends EndpointName>(name: Name, options: FetchOptions<Name> = {}): Promise<Reply<Name>> {
    let reply: ServiceReply;
    try {
      reply = await this.exchange(name, options);
    } catch (error) {
      this.log('error', `[REQ][<${name}><not sent: ${error}>]`);
      reply = failedReply(String(error));
    }
    return reply as Reply<Name>;
  }

  /** Rejects only when nothing was sent. */
  private async exchange<Name extends EndpointName>(name: Name, options: FetchOptions<Name>): Promise<ServiceReply> {
    if (!this.settings) throw new Error('WebWorkerFetch not initialized');
    const { method, path } = splitEndpointName(name);
    const endpoint: Endpoint = ENDPOINTS[name];
    const timeoutMs = options.timeout || endpoint.timeoutMs || WORKER_FETCH_TIMEOUT_MS;
    const { authorization: token, ...named } = options.headers ?? {};
    const address = addressRequest(endpoint, options.headers && { ...named, token }, this.model.getCurrentAddress());
    if (!address) throw new Error('device address unknown');

    const seq = ++this.newestRequest;
    this.model.postToPage({ type: WorkerMessageType.RequestNumbered, payload: seq });
    const headers = {
      seq,
      ...named,
      ...address,
      Source: this.settings.sourceId,
      Requestid: randomUuid(),
      ClientType: 0,
      [CLIENT_TYPE_HEADER]: this.settings.runtime ?? '',
      timeout: timeoutMs,
    };
    const url = this.settings.baseURL + path;
    const request = toWire({ method, url, headers, body: options.body ?? {}, limitMs: timeoutMs + ABORT_MARGIN_MS });

    const startedAt = performance.now();
    const answer = transfer(request);
    const { ip = '', port = '', Requestid } = headers;
    this.log('info', `[REQ][<${ip}:${port}><Requestid:${Requestid}><${method}><${path}><seq:${seq}>]`);

    const result = await answer;
    const status = result.outcome === 'answered' ? result.status : JSON.stringify(result);
    const durationMs = Math.round(performance.now() - startedAt);
    const head = `[RESP][<${ip}><${status}><Requestid:${Requestid}><${request.url}><time:${durationMs}ms>`;
    const reply = takeInReply(endpoint, readReply(result), (dropped) =>
      this.log('error', `${head}<unreadable record: ${JSON.stringify(dropped)}>]`),
    );
    const text = JSON.stringify(reply);
    if (isSuccess(reply)) this.log('info', `${head}<message:${text}>]`);
    else this.log('error', `${head}<response: <${text}>]`);
    if (headers.Authorization && isTokenRefusal(reply)) {
      this.model.postToPage({ type: WorkerMessageType.TokenRefused, payload: { token: headers.Authorization } });
    }
    return reply;
  }

  private log(type: WorkerLogLevel, data: string): void {
    this.model.postToPage({ type: WorkerMessageType.HttpLogger, payload: { type, data } });
  }
}

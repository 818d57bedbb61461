import {
  DEFAULT_REQUEST_TIMEOUT,
  LONG_REQUEST_TIMEOUT,
  TIMING_CHECK_TIMEOUT,
} from '../../foundation/config/requestConstants';
import { cfg, getHttpBaseUrl } from '../../foundation/config/runtimeConfig';
import { randomUuid } from '../../foundation/ids/random';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { logHttpRequest, logHttpResponse, setTraceContext } from '../../foundation/logging/httpTrace';
import { httpTraceLogger } from '../../foundation/logging/logger';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { ClientName } from '../contract/endpoint';
import { addPendingLoading, removePendingLoading } from '../loading/pendingLoading';
import { showBusyTip } from './busyTips';
import { identifyPage, identifyRequest, type SentHeaders, type ServiceRequestHeaders } from './completeHeaders';
import { failedReply, isTokenRefusal, type ServiceReply } from './serviceReply';
import { reportTimeout, type TimeoutError } from './timeoutNotices';
import { type TransferControls, transfer } from './transfer';
import { transferAside } from './transferAside';
import { findTrueAddress, mayBeVirtual } from './trueAddress';
import { isAccepted, readReply, toWire } from './wire';

export interface RequestControls extends TransferControls {
  /** Called when the first byte of the answer did not come in time. Only `sharedApiClient` watches for that. */
  onTimeoutExtra?(error: TimeoutError): void;
  /**
   * Whether the request is sent again and again. Then it is not traced: its lines would push those about the show out.
   */
  isRoutine?: boolean;
}

export interface ServiceRequest extends RequestControls {
  method: string;
  path: string;
  query?: unknown;
  body?: unknown;
  headers?: ServiceRequestHeaders;
  timeoutMs?: number;
  isFile?: boolean;
}

/** A request as it leaves, in the form of the trace lines. */
export interface SentRequest {
  method: string;
  baseURL: string;
  url: string;
  headers: SentHeaders;
  params: unknown;
  data: unknown;
}

/**
 * How long a request without a time limit may be silent. Then it is given up, because it takes up one of the six
 * connections that a browser has to a host.
 */
export const SILENCE_LIMIT_MS = 600_000;

const CONFIG_FILE_PATH = 'node/config-file';

/**
 * Says whether the shared client's limit is on the first byte of the answer only. Any stored value but 0 puts the limit
 * back on the whole request.
 */
const isWatchdogOn = Number(pageStorage.getItem('USE_CLIENT_TIMEOUT')) === 0;

/** Sends a request to the device service. All requests to it take this way, and every failure becomes a reply. */
export async function request(
  clientName: ClientName | 'absoluteUrlClient',
  given: ServiceRequest,
): Promise<ServiceReply> {
  const loadingKey = given.headers?.isLoading && randomUuid();
  if (loadingKey) addPendingLoading(loadingKey, Date.now());
  try {
    return await exchange(clientName, given);
  } catch (error) {
    httpTraceLogger.error('[HTTP] the request could not be made', { path: given.path }, error);
    return failedReply();
  } finally {
    if (loadingKey) removePendingLoading(loadingKey);
  }
}

async function exchange(clientName: ClientName | 'absoluteUrlClient', given: ServiceRequest): Promise<ServiceReply> {
  const isConfigFile = given.path.includes(CONFIG_FILE_PATH);
  // A file travels longer than a command, and a font may be large.
  const hasFile = given.isFile || given.body instanceof FormData;
  const usualMs = hasFile ? LONG_REQUEST_TIMEOUT : DEFAULT_REQUEST_TIMEOUT;
  const timeoutMs = isConfigFile ? TIMING_CHECK_TIMEOUT : (given.timeoutMs ?? usualMs);
  // A file without a limit of its own may take as long as it goes on, since nobody knows how large it is.
  const isOpenEnded = hasFile && given.timeoutMs === undefined;
  const isShared = clientName === 'sharedApiClient';
  const isWatched = isShared && isWatchdogOn && timeoutMs > 0;
  // The light client only says who asks, and the others also say how long they wait.
  const isForDevice = clientName !== 'whitelistApiClient';
  const startedAt = performance.now();

  const { isLoading: _marker, ...givenHeaders } = given.headers ?? {};
  const headers: SentHeaders = {
    ...(isForDevice && { ClientType: 0, seq: 0 }),
    ...givenHeaders,
    ...identifyRequest(),
    ...(isForDevice && timeoutMs > 0 && { timeout: timeoutMs }),
  };
  if (isForDevice && mayBeVirtual(headers)) headers.ip = await findTrueAddress(headers.ip);
  const baseURL = clientName === 'absoluteUrlClient' ? '' : `${getHttpBaseUrl()}/vesko/v1/`;
  const sent: SentRequest = {
    method: given.method,
    baseURL,
    url: given.path,
    headers,
    params: given.query,
    data: given.body,
  };
  setTraceContext({ headers });

  const { signal, onUploadProgress, onDownloadProgress, isFile } = given;
  const answer = transferAside(
    toWire({
      method: given.method,
      url: baseURL + given.path,
      headers,
      query: given.query,
      body: given.body,
      signal,
      onUploadProgress,
      onDownloadProgress,
      isFile,
      limitMs: timeoutMs || SILENCE_LIMIT_MS,
      pauseLimitMs: isWatched || isOpenEnded || timeoutMs === 0 ? LONG_REQUEST_TIMEOUT : undefined,
    }),
  );
  // The request is on its way while its line is put together.
  if (!given.isRoutine) logHttpRequest(sent);
  const result = await answer;
  const elapsedMs = Math.round(performance.now() - startedAt);

  if (result.outcome === 'timedOut') {
    const error = reportTimeout(sent, { limitMs: result.limitMs, elapsedMs, isShared, isWatched });
    if (isWatched) given.onTimeoutExtra?.(error);
  }
  const reply = readReply(result);
  if (result.outcome !== 'answered' || !isAccepted(result.status)) return reply;

  if (!isConfigFile && !given.isRoutine)
    logHttpResponse({ status: result.status, data: reply, config: sent }, elapsedMs);
  showBusyTip(given.path, reply);
  if (headers.Authorization && isTokenRefusal(reply)) deviceDirectory.dropRefusedToken(headers.Authorization);
  return reply;
}

/**
 * The client for complete addresses, which callers give as the path. Nobody there gets the token of a device, unless
 * the address is one of the device service.
 */
export const absoluteUrlClient = {
  request(given: ServiceRequest): Promise<ServiceReply> {
    const { origin } = new URL(getHttpBaseUrl() || '/', globalThis.location?.href);
    const isService = given.path.startsWith(`${origin}/`);
    const { ip, port, protocol, token: Authorization } = (isService && deviceDirectory.getCurrentDevice()) || {};
    const headers = { ip, port, protocol, Authorization, ...given.headers };
    return request('absoluteUrlClient', { timeoutMs: LONG_REQUEST_TIMEOUT, ...given, headers });
  },
};

/**
 * Makes the client for another service, with other answers. The page server passes its requests on. Here a failure
 * rejects.
 */
const clientOfOther = (name: 'keyboard' | 'factory-system', limitMs: number) => ({
  async request({ method, path, body }: Pick<ServiceRequest, 'method' | 'path' | 'body'>): Promise<unknown> {
    const url = `${cfg.servicePrefix ?? ''}/${name}/${path}`;
    const result = await transfer(toWire({ method, url, headers: identifyPage(), body, limitMs }));
    if (result.outcome === 'answered' && isAccepted(result.status)) return JSON.parse(String(result.content));
    throw new Error(`The service "${name}" failed: ${'status' in result ? result.status : result.outcome}`);
  },
});

/** The client for the service that draws the on-screen keyboard of a hardware console. */
export const keyboardServiceClient = clientOfOther('keyboard', DEFAULT_REQUEST_TIMEOUT);

/**
 * The client for the factory's system, which gets the results of the test tool. It is no device: it stores them first,
 * and results that it has not answered in time would be handed in twice.
 */
export const factorySystemClient = clientOfOther('factory-system', LONG_REQUEST_TIMEOUT);

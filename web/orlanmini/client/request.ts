import { addressRequest } from '../../veskos/api/client/addressRequest';
import { identifyRequest } from '../../veskos/api/client/completeHeaders';
import type { Reply } from '../../veskos/api/client/send';
import { type AnyReply, failedReply, isTokenRefusal, type ServiceReply } from '../../veskos/api/client/serviceReply';
import { takeInReply } from '../../veskos/api/client/takeInReply';
import { type TransferControls, transfer } from '../../veskos/api/client/transfer';
import { findTrueAddress, mayBeVirtual } from '../../veskos/api/client/trueAddress';
import { readReply, toWire } from '../../veskos/api/client/wire';
import { type Endpoint, splitEndpointName } from '../../veskos/api/contract/endpoint';
import { type Body, ENDPOINTS, type EndpointName, type Query } from '../../veskos/api/contract/index';
import { DEFAULT_REQUEST_TIMEOUT, LONG_REQUEST_TIMEOUT } from '../../veskos/foundation/config/requestConstants';
import { getHttpBaseUrl } from '../../veskos/foundation/config/runtimeConfig';
import { logHttpRequest, logHttpResponse } from '../../veskos/foundation/logging/httpTrace';
import { httpTraceLogger } from '../../veskos/foundation/logging/logger';
import type { DeviceRecord } from '../../veskos/foundation/types/device';
import { askDeviceToken } from './consolePage';
import { getPageSource } from './pageSource';

/** A device as the page's lists hold it. */
export type AddressedDevice = Pick<DeviceRecord, 'sn' | 'ip' | 'port' | 'protocol'>;

export interface RequestOptions<Name extends EndpointName> extends TransferControls {
  /** The device that answers. Without one, the device service itself does. */
  device?: AddressedDevice;
  query?: Query<Name>;
  /** The body, which is a form for an upload. */
  body?: Body<Name> | FormData;
  /** The time limit in milliseconds, where it differs from that of the table. */
  timeoutMs?: number;
  headers?: Record<string, string | number>;
}

/** The tokens, by the serial number of their device. */
const tokens = new Map<string, string>();

/**
 * Sends one request of the endpoint table. This is the page's only way to the device service and its devices. It always
 * resolves with a reply, and never rejects. Only a request whose token was refused is sent once more.
 */
export async function request<Name extends EndpointName>(
  name: Name,
  options: RequestOptions<Name> = {},
): Promise<Reply<Name>> {
  try {
    const { sn } = options.device ?? {};
    // A request that the closing page sends cannot wait for an answer first, so it goes without a new token.
    const token = sn && (tokens.get(sn) ?? (await fetchToken(sn)));
    const reply = await exchange(name, options, token);
    const newToken = sn && token && isTokenRefusal(reply) && (await fetchToken(sn, token));
    return (newToken ? await exchange(name, options, newToken) : reply) as AnyReply as Reply<Name>;
  } catch (error) {
    httpTraceLogger.error('[HTTP] the request could not be made', { name }, error);
    return failedReply() as AnyReply as Reply<Name>;
  }
}

async function fetchToken(sn: string, refused?: string): Promise<string> {
  const token = await askDeviceToken(sn, refused).catch(() => '');
  if (token) tokens.set(sn, token);
  else tokens.delete(sn);
  return token;
}

async function exchange<Name extends EndpointName>(
  name: Name,
  options: RequestOptions<Name>,
  token: string | undefined,
): Promise<ServiceReply> {
  const endpoint: Endpoint = ENDPOINTS[name];
  const { device, query, body, signal, onUploadProgress, onDownloadProgress } = options;
  const address = addressRequest(endpoint, device && { ...device, token });
  if (!address) return failedReply('device address unknown');

  if (mayBeVirtual(address)) address.ip = await findTrueAddress(address.ip);
  const timeoutMs = options.timeoutMs ?? endpoint.timeoutMs ?? DEFAULT_REQUEST_TIMEOUT;
  const { method, path } = splitEndpointName(name);
  const headers = {
    ...address,
    ...(device && { ClientType: 0, seq: 0 }),
    ...identifyRequest(),
    Source: getPageSource(),
    timeout: timeoutMs || undefined,
    ...options.headers,
  };
  const sent = { method, baseURL: `${getHttpBaseUrl()}/vesko/v1/`, url: path, headers, params: query, data: body };
  logHttpRequest(sent);

  const startedAt = performance.now();
  const result = await transfer(
    toWire({
      method,
      url: sent.baseURL + path,
      headers,
      query,
      body,
      signal,
      onUploadProgress,
      onDownloadProgress,
      isFile: endpoint.reply?.isFile,
      limitMs: timeoutMs || LONG_REQUEST_TIMEOUT,
      pauseLimitMs: timeoutMs ? undefined : LONG_REQUEST_TIMEOUT,
    }),
  );
  const reply = readReply(result);
  if (result.outcome !== 'answered') {
    if (result.outcome !== 'cancelled') httpTraceLogger.error('[HTTP] no answer', { name, ...result });
    return reply;
  }
  logHttpResponse({ status: result.status, data: reply, config: sent }, Math.round(performance.now() - startedAt));
  return takeInReply(endpoint, reply, (dropped) =>
    httpTraceLogger.warn('[HTTP] a record could not be read', { name, ip: device?.ip, dropped }),
  );
}

/*
 * Turns a request that ran past its limit into an error record, and decides on the way what is
 * logged and whether a toast appears. The record is built first and returned on each path, not
 * thrown. Two URL lists end the work early at different points, so the order of the steps settles
 * what is still reported.
 */
import { toast } from '../../../kit/toast/toast';
import { SILENT_FAILURE_URLS, TIMEOUT_LOG_EXEMPT_URLS } from '../../foundation/config/requestConstants';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { safeStringify, sanitizeForLog } from '../../foundation/logging/httpTrace';
import { httpTraceLogger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { SentRequest } from './httpClients';

export interface TimeoutError {
  code: 'ECONNABORTED';
  message: string;
  config: SentRequest;
}

interface Timeout {
  limitMs: number;
  elapsedMs: number;
  /** Whether the request went through `sharedApiClient`. */
  isShared: boolean;
  /** Whether the limit was on the first byte of the answer. */
  isWatched: boolean;
}

/** Writes a time-out into the log, and tells the operator if the request went through `sharedApiClient`. */
export function reportTimeout(
  request: SentRequest,
  { limitMs, elapsedMs, isShared, isWatched }: Timeout,
): TimeoutError {
  const error: TimeoutError = { code: 'ECONNABORTED', message: `timeout of ${limitMs}ms exceeded`, config: request };
  const { baseURL, url, headers } = request;
  const { Requestid = '', traceId = '', ip = '', port = '', protocol = '' } = headers;
  // An entry matches anywhere in the URL, so a short one can cover many endpoints.
  const isOn = (list: readonly string[]) => list.some((part) => url.includes(part));
  const method = `[<method:${request.method.toLowerCase()}>]`;
  const content = `<params: <${describe(request.params)}><data: <${describe(request.data)}>`;

  // This stands before the exemption, so a watched request leaves this line even when its URL is
  // on the exempt list.
  if (isWatched) {
    httpTraceLogger.error(`[超时连接: ${limitMs}ms][Requestid: ${Requestid}]${method}//${baseURL}${url}}>${content}`);
  }
  if (isOn(TIMEOUT_LOG_EXEMPT_URLS)) return error;
  // The toast also needs the `ip` header to belong to a listed device; a request without that
  // header is compared as an empty text.
  if (isShared && deviceDirectory.listDevices().some((device) => device.ip === ip)) {
    toast.error(formatMessage({ id: 'http-code-data-timeout-error' }));
  }
  // A match here drops only the detailed line below, since the toast has already been decided.
  if (isOn(SILENT_FAILURE_URLS)) return error;

  const ids = `[Requestid: ${Requestid}]${isShared ? '' : `[TraceId: ${traceId}]`}`;
  const address = `<url:${protocol}://${ip}: ${port} ${baseURL}${url}}>`;
  httpTraceLogger.error(
    `${ids} [<${ip}>][<${error.code}>]${method}${address}<time:${elapsedMs}ms>${content}<message：${error.message}>`,
  );
  return error;
}

/** Turns a record into text for the log, without its secrets. */
const describe = (content: unknown) => (content === undefined ? '' : safeStringify(sanitizeForLog(content)));

import { getMonitorTraceId } from '../../../common/logging/logContext';
import { httpTraceLogger } from './logger';

export { getLogContext, mergeLogContext } from '../../../common/logging/logContext';
export { safeStringify } from '../../../common/logging/safeStringify';
export { sanitizeForLog } from './sanitizeForLog';
export { currentTraceId, setTraceContext } from './traceContext';

export interface TracedRequest {
  method?: string;
  url?: string;
  baseURL?: string;
  headers?: object;
  params?: unknown;
  data?: unknown;
}

export interface TracedReply {
  status: number;
  /** The body of the reply. */
  data?: unknown;
  /** The request to which the reply belongs. */
  config?: TracedRequest;
}

interface TracedExchange {
  requestId: unknown;
  traceId: unknown;
  method: string;
  url: string;
  baseURL: string;
}

interface TracedBody {
  code?: unknown;
  message?: unknown;
}

export type HttpTraceEntry = TracedExchange &
  (
    | { seq: unknown; ip: unknown; port: unknown; params: unknown; data: unknown }
    | (TracedBody & { durationMs: number; httpStatus: number; success: boolean; response?: unknown })
  );

const headersOf = (request: TracedRequest) => (request.headers ?? {}) as Record<string, unknown>;
const bodyOf = (reply: TracedReply): TracedBody => reply.data ?? {};

export function logHttpRequest(request: TracedRequest): void {
  try {
    const { seq, ip, port } = headersOf(request);
    const { params, data } = request;
    const entry: HttpTraceEntry = { ...describeExchange(request), seq, ip, port, params, data };
    httpTraceLogger.info('[HTTP_REQ]', entry);
  } catch {
    // The request is sent even if it cannot be logged.
  }
}

export function logHttpResponse(reply: TracedReply, durationMs: number): void {
  try {
    const exchange = describeExchange(reply.config ?? {});
    const { code, message } = bodyOf(reply);
    const success = isServiceSuccess(reply);
    const entry: HttpTraceEntry = { ...exchange, durationMs, httpStatus: reply.status, success, code, message };
    if (exchange.method === 'get') entry.response = reply.data;
    if (success) httpTraceLogger.info('[HTTP_RESP]', entry);
    else httpTraceLogger.error('[HTTP_RESP_ERROR]', entry);
  } catch {
    // The reply is used even if it cannot be logged.
  }
}

export const isServiceSuccess = (reply: TracedReply): boolean =>
  reply.status >= 200 && reply.status < 300 && (bodyOf(reply).code ?? 0) === 0;

function describeExchange(request: TracedRequest): TracedExchange {
  const headers = headersOf(request);
  return {
    requestId: headers.Requestid ?? '',
    traceId: getMonitorTraceId() ?? headers.traceId ?? '',
    method: request.method?.toLowerCase() ?? 'unknown',
    url: request.url ?? '',
    baseURL: request.baseURL ?? '',
  };
}

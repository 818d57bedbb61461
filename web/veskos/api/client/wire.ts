import { cancelledReply, failedReply, type ServiceReply, toReply, unansweredReply } from './serviceReply';
import { toQueryString } from './toQueryString';
import type { TransferRequest, TransferResult } from './transfer';

/** A request with its parts as records, before it gets the form in which it travels. */
export interface Message extends Omit<TransferRequest, 'headers' | 'body'> {
  /** Entries without a value do not leave. */
  headers: object;
  query?: unknown;
  body?: unknown;
}

/** Gives a request the form in which it travels. It is the same from each page and each thread. */
export function toWire({ method, url, query, headers, body, ...controls }: Message): TransferRequest {
  const texts: Record<string, string> = { 'Cache-Control': 'no-cache' };
  for (const [name, value] of Object.entries(headers)) {
    if (value !== undefined && value !== null) texts[name] = String(value);
  }
  const content = body === undefined || body instanceof FormData ? body : JSON.stringify(body);
  if (content instanceof FormData) {
    // Only the platform knows the boundary that belongs there. The service is told the kind by a header of its own.
    delete texts['Content-Type'];
    texts.contentType = 'multipart/form-data';
  } else if (content !== undefined) texts['Content-Type'] ??= 'application/json';

  // The GET travels as a POST, since a browser sends no GET with a body. The page server turns it back.
  const isDisguised = method === 'GET' && content !== undefined;
  if (isDisguised) texts['X-Method'] = 'GET';
  return {
    ...controls,
    method: isDisguised ? 'POST' : method,
    url: url + toQueryString(query),
    headers: texts,
    body: content,
  };
}

export const isAccepted = (status: number) => status >= 200 && status < 300;

/** Makes the reply of whatever has come back. A file is the data of a success. */
export function readReply(result: TransferResult): ServiceReply {
  if (result.outcome === 'cancelled') return cancelledReply();
  if (result.outcome !== 'answered') return unansweredReply();
  if (!isAccepted(result.status)) return failedReply();
  const { content } = result;
  if (typeof content !== 'string') return { code: 0, message: '', data: content };
  try {
    return toReply(JSON.parse(content)) ?? failedReply();
  } catch {
    return failedReply();
  }
}

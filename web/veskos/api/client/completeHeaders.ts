import { CLIENT_TYPE_HEADER } from '../../foundation/config/requestConstants';
import { ConfigManage, SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { randomUuid } from '../../foundation/ids/random';
import { currentTraceId } from '../../foundation/logging/traceContext';

export interface ServiceRequestHeaders {
  ip?: string;
  port?: number | string;
  protocol?: string;
  Authorization?: string;
  /** The number of the request. It comes back in the reports that the request causes. */
  seq?: number | string | null;
  /** The guid of the screen that the request is about. */
  guid?: string;
  modelId?: number;
  Proxy?: number | string;
  PluginType?: number;
  pictureId?: number;
  noSeq?: boolean;
  traceId?: string;
  /** Whether a loading display is wanted. */
  isLoading?: boolean;
  'Content-Type'?: string;
}

export interface SentHeaders extends ServiceRequestHeaders {
  Source: string;
  [CLIENT_TYPE_HEADER]: string;
  Requestid?: string;
  ClientType?: number;
  timeout?: number;
}

export const identifyPage = () => ({ Source: SOURCE_ID, [CLIENT_TYPE_HEADER]: ConfigManage.getCfg()?.runtime ?? '' });

/**
 * Gives a request its number, and the trace id of the business event that it belongs to. By this id its log lines are
 * found with the others.
 */
export function identifyRequest() {
  const traceId = currentTraceId();
  return { ...identifyPage(), Requestid: randomUuid(), ...(traceId && { traceId }) };
}

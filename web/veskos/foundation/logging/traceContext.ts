import { getLogContext, getMonitorTraceId, mergeLogContext } from '../../../common/logging/logContext';

export interface TraceContext {
  /** Of the last request. They hold its token: never write them anywhere but through a logger. */
  headers: object;
  businessEventName: string;
  traceId?: string;
}

/** One per page: lines carry the id of the last request or event that set one. */
const context: TraceContext = { headers: {}, businessEventName: '' };

export const currentTraceId = (): string => getMonitorTraceId() ?? context.traceId ?? '';

export function setTraceContext(request: Partial<TraceContext>): Readonly<TraceContext> {
  context.headers = request.headers ?? {};
  context.businessEventName = request.businessEventName ?? context.businessEventName;
  const traceId = getMonitorTraceId() ?? request.traceId ?? context.traceId;
  if (traceId) {
    context.traceId = traceId;
    if (getLogContext().traceId !== traceId) mergeLogContext({ traceId });
  }
  return context;
}

export function clearTraceContext(): void {
  Object.assign(context, { headers: {}, businessEventName: '', traceId: undefined });
  mergeLogContext({ traceId: '' });
}

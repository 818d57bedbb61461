import { getLogContext, getMonitorTraceId, mergeLogContext } from '../../../common/logging/logContext';

export interface TraceContext {
  /** The headers of the last request. They contain its token, so they may only be written through a logger. */
  headers: object;
  businessEventName: string;
  traceId?: string;
}

/** The page's only context. Log lines carry the id of the last request or event that set one. */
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

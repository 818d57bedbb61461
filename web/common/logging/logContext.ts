import { type LogContext, logHost } from './logHost';

export const getLogContext = (): LogContext => logHost.__LOG_CONTEXT__ ?? {};

/** Absent values are skipped; an empty text overwrites. */
export function mergeLogContext(partial?: LogContext): void {
  const present = Object.entries(partial ?? {}).filter(([, value]) => value !== undefined);
  if (present.length > 0) logHost.__LOG_CONTEXT__ = { ...getLogContext(), ...Object.fromEntries(present) };
}

/** A page monitor, where there is one, owns the trace id. */
export function getMonitorTraceId(): string | undefined {
  try {
    return logHost.__WEB_MONITOR_TRACE__?.()?.traceId || undefined;
  } catch {
    return undefined;
  }
}

import { type LogContext, logHost } from './logHost';

export const getLogContext = (): LogContext => logHost.__LOG_CONTEXT__ ?? {};

/** Adds to what all lines carry. Absent values are skipped, but an empty text overwrites. */
export function mergeLogContext(partial?: LogContext): void {
  const present = Object.entries(partial ?? {}).filter(([, value]) => value !== undefined);
  if (present.length > 0) logHost.__LOG_CONTEXT__ = { ...getLogContext(), ...Object.fromEntries(present) };
}

/** The trace id of the page monitor, where there is one. */
export function getMonitorTraceId(): string | undefined {
  try {
    return logHost.__WEB_MONITOR_TRACE__?.()?.traceId || undefined;
  } catch {
    return undefined;
  }
}

/*
 * Gives logging one typed view of `globalThis`, and tells from it whether the desktop shell is
 * there and which process or thread runs. The globals are looked up at each call, so one that is
 * set later still counts.
 */
import type { LogLevel, LogRuntimeContext } from './logEntry';

export interface LogContext {
  traceId?: string;
  [key: string]: unknown;
}

/** The globals that logging looks at. A page, a worker and Node.js each have only some of them. */
interface LogHost {
  __LOG_CONFIG__?: Record<string, unknown>;
  __LOG_CONTEXT__?: LogContext;
  __WEB_MONITOR_TRACE__?: () => { traceId?: string } | undefined;
  process?: { env?: Record<string, string | undefined>; pid?: unknown; type?: unknown };
  threadId?: unknown;
  desktopBridge?: {
    config?: { isDesktopShell?: unknown };
    setLog?(record: { level: LogLevel }, message: string): Promise<unknown>;
  };
  addEventListener?(name: 'pagehide', listener: () => void): void;
}

export const logHost = globalThis as LogHost;

export const isDesktopShell = () => logHost.desktopBridge?.config?.isDesktopShell === true;

export function getLogRuntimeContext(): LogRuntimeContext {
  const { process, threadId } = logHost;
  const context: LogRuntimeContext = {};
  // A field is set only if its value has the right type, so absent ones add no key to the entry.
  if (typeof process?.pid === 'number') context.pid = process.pid;
  if (typeof process?.type === 'string' && process.type) context.processType = process.type;
  // The test is by type, so a thread id of 0 counts too.
  if (typeof threadId === 'number' || typeof threadId === 'string') {
    context.workerThreadId = threadId;
    context.workerId = threadId;
  }
  return context;
}

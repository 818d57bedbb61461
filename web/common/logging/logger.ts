import { captureCallSite } from './callSite';
import { getLogContext, getMonitorTraceId } from './logContext';
import { isTraffic, LogCategory, type LogEntry, LogLevel, type LogLevelName } from './logEntry';
import { getLogRuntimeContext } from './logHost';
import { type LogRuntimeSettings, readLogSettings } from './logSettings';
import { chooseOutputs } from './outputs';
import { redactLogValue } from './redact';
import { extractSourceMarker } from './sourceMarker';

export { readLogSettings } from './logSettings';
export { isProductionBuild } from './readLogConfig';

/** Writes a line from a message and any details. It never throws. */
export type LogMethod = (...args: unknown[]) => void;
export type Logger = Record<LogLevelName, LogMethod>;

export interface LoggerOptions {
  category?: LogCategory;
  /** Changes the arguments of a call, message first. It runs only for lines that are written, before redaction. */
  prepareArguments?(args: unknown[]): unknown[];
}

declare global {
  /** The page's logger, for shared code that belongs to no page. Absent until the page has set it. */
  var AppLogger: Logger | undefined;
}

export function createLogger({ category = LogCategory.default, prepareArguments }: LoggerOptions = {}): Logger {
  const methodFor = (level: LogLevel): LogMethod =>
    function log(...args) {
      attempt(() => {
        const settings = readLogSettings();
        const outputs = chooseOutputs(level, category, settings);
        if (outputs.length === 0) return;

        const { source, nextArgs } = extractSourceMarker(args);
        const entry = buildEntry(level, category, prepareArguments?.(nextArgs) ?? nextArgs, settings);
        // Traffic lines always come from the same place, and reading the stack takes longest.
        const readsStack = settings.logIncludeSource && !isTraffic(category);
        entry.source = source ?? (readsStack ? captureCallSite(undefined, log) : undefined);
        for (const write of outputs) attempt(() => write(entry));
      });
    };

  return Object.fromEntries(Object.entries(LogLevel).map(([name, level]) => [name, methodFor(level)])) as Logger;
}

export function formatLogMessage(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value === undefined) return '';
  if (value instanceof Error) return value.message || String(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

function buildEntry(
  level: LogLevel,
  category: LogCategory,
  [message, ...details]: unknown[],
  { redactKeys, redactReplacement }: LogRuntimeSettings,
): LogEntry {
  const redact = (value: unknown) => redactLogValue(value, redactKeys, redactReplacement);
  return {
    timestamp: new Date().toISOString(),
    level,
    category,
    // A record is redacted before it becomes a text, and an error only afterwards.
    message: formatLogMessage(redact(message instanceof Error ? formatLogMessage(message) : message)),
    args: details.map(redact),
    traceId: getMonitorTraceId() ?? getLogContext().traceId ?? '',
    ...getLogRuntimeContext(),
  };
}

function attempt(step: () => void): void {
  try {
    step();
  } catch {
    // A line that cannot be written must not stop the caller, nor the other outputs.
  }
}

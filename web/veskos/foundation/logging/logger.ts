import { LogCategory } from '../../../common/logging/logEntry';
import { createLogger, type Logger } from '../../../common/logging/logger';
import { isPlainRecord } from '../../../common/logging/plainValue';
import { sanitizeForLog } from './sanitizeForLog';
import { currentTraceId } from './traceContext';

export { LOG_CONFIG } from '../../../common/logging/config';
export { writeConsoleLine } from '../../../common/logging/consoleLine';
export { LogCategory, type LogEntry, LogLevel } from '../../../common/logging/logEntry';
export type { Logger } from '../../../common/logging/logger';

/** A line about a report or a request before it has a time and a form. Its details are bounded already. */
export interface TrafficLine {
  category: LogCategory.ws | LogCategory.http;
  message: string;
  details: unknown;
}

type TakeLines = (lines: TrafficLine[]) => void;

export const logger = createLogger({ prepareArguments: withTraceId });

/** Resource assessment, layer editing, live backgrounds, knobs and faders. */
export const businessLogger = createLogger({ prepareArguments: withTraceId });

const lineWriters = {
  [LogCategory.ws]: createLogger({ category: LogCategory.ws }),
  [LogCategory.http]: createLogger({ category: LogCategory.http }),
};
let lineTaker: TakeLines | undefined;
let untaken: TrafficLine[] = [];

/** Pushed device reports. Its lines never reach the page console. */
export const reportLogger = createTrafficLogger(LogCategory.ws);

/** Requests and replies. Its lines never reach the page console. */
export const httpTraceLogger = createTrafficLogger(LogCategory.http);

function createTrafficLogger(category: TrafficLine['category']): Logger {
  const own = createLogger({ category, prepareArguments: boundedWithTraceId });
  return {
    ...own,
    info(message, details, ...others) {
      if (!lineTaker || typeof message !== 'string' || !isPlainRecord(details)) {
        own.info(message, details, ...others);
        return;
      }
      const traceId = details.traceId || currentTraceId();
      if (untaken.length === 0) queueMicrotask(handLinesOver);
      untaken.push({ category, message, details: sanitizeForLog({ ...details, traceId }) });
    },
  };
}

/** Has another thread form and write the lines about reports and requests, because there may be hundreds a second. */
export function handTrafficLinesTo(taker: TakeLines | undefined): void {
  lineTaker = taker;
}

export const writeTrafficLine = ({ category, message, details }: TrafficLine) =>
  lineWriters[category].info(message, details);

function handLinesOver(): void {
  const lines = untaken;
  untaken = [];
  try {
    if (lineTaker) lineTaker(lines);
    else lines.forEach(writeTrafficLine);
  } catch {
    // One of them holds something that cannot be sent to a thread.
    lines.forEach(writeTrafficLine);
  }
}

globalThis.AppLogger = logger;

/** Puts the current trace id into the last argument, or after it. An id that the caller gave stays. */
function withTraceId(args: unknown[]): unknown[] {
  const traceId = currentTraceId();
  const last = args.at(-1);
  if (isPlainRecord(last)) return args.with(-1, { ...last, traceId: last.traceId || traceId });
  if (typeof last !== 'string') return [...args, { traceId }];
  return last.includes('"traceId"') ? args : args.with(-1, `${last} ${JSON.stringify({ traceId })}`);
}

/** A reply or report may hold a whole device, and there may be hundreds a second. */
function boundedWithTraceId(args: unknown[]): unknown[] {
  return withTraceId(args.map((arg, place) => (place === 0 && typeof arg === 'string' ? arg : sanitizeForLog(arg))));
}

import { LogCategory } from '../../../common/logging/logEntry';
import { createLogger, type Logger } from '../../../common/logging/logger';
import { isPlainRecord } from '../../../common/logging/plainValue';
import { sanitizeForLog } from './sanitizeForLog';
import { currentTraceId } from './traceContext';

export { LOG_CONFIG } from '../../../common/logging/config';
export { writeConsoleLine } from '../../../common/logging/consoleLine';
export { LogCategory, type LogEntry, LogLevel } from '../../../common/logging/logEntry';
export type { Logger } from '../../../common/logging/logger';

/** A log line about a report or a request, before it gets its time and form. Its details are already shortened. */
export interface TrafficLine {
  category: LogCategory.ws | LogCategory.http;
  message: string;
  details: unknown;
}

type TakeLines = (lines: TrafficLine[]) => void;

export const logger = createLogger({ prepareArguments: withTraceId });

/** The log of resource assessment, layer editing, live backgrounds, knobs and faders. */
export const businessLogger = createLogger({ prepareArguments: withTraceId });

const lineWriters = {
  [LogCategory.ws]: createLogger({ category: LogCategory.ws }),
  [LogCategory.http]: createLogger({ category: LogCategory.http }),
};
let lineTaker: TakeLines | undefined;
let untaken: TrafficLine[] = [];

/** The log of reports from the devices. Its lines never reach the console of the browser. */
export const reportLogger = createTrafficLogger(LogCategory.ws);

/** The log of requests and replies. Its lines never reach the console of the browser. */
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

/** Lets another thread format and write the lines about reports and requests. There may be hundreds a second. */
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
    // One of the lines contains something that cannot be sent to a thread, so all are written here.
    lines.forEach(writeTrafficLine);
  }
}

globalThis.AppLogger = logger;

/** Adds the current trace id to the last argument, or as a further one. An id from the caller stays. */
function withTraceId(args: unknown[]): unknown[] {
  const traceId = currentTraceId();
  const last = args.at(-1);
  if (isPlainRecord(last)) return args.with(-1, { ...last, traceId: last.traceId || traceId });
  if (typeof last !== 'string') return [...args, { traceId }];
  return last.includes('"traceId"') ? args : args.with(-1, `${last} ${JSON.stringify({ traceId })}`);
}

/** Shortens the arguments and adds the trace id. A reply may contain a whole device, and hundreds come in a second. */
function boundedWithTraceId(args: unknown[]): unknown[] {
  return withTraceId(args.map((arg, place) => (place === 0 && typeof arg === 'string' ? arg : sanitizeForLog(arg))));
}

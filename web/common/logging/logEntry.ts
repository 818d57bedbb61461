/** The levels of lines, by the names that the shell's log takes. */
export enum LogLevel {
  trace = 'TRACE',
  debug = 'DEBUG',
  info = 'INFO',
  warn = 'WARN',
  error = 'ERROR',
  fatal = 'FATAL',
  mark = 'MARK',
}

/** The categories of lines. Their values are part of stored keys and must not change. */
export enum LogCategory {
  default = 'default',
  http = 'http',
  ws = 'ws',
}

export type LogLevelName = keyof typeof LogLevel;

/** Where the code runs, as far as that is known. */
export interface LogRuntimeContext {
  pid?: number;
  processType?: string;
  workerId?: number | string;
  workerThreadId?: number | string;
}

/** One line as it leaves a logger. It holds no secret any more. */
export interface LogEntry extends LogRuntimeContext {
  /** The time of the line, as ISO 8601 in UTC. */
  timestamp?: string;
  level: LogLevel;
  category: LogCategory;
  message: string;
  args?: unknown[];
  traceId?: string;
  /** The path and line of the calling code. */
  source?: string;
  windowId?: number | string;
  webContentsId?: number | string;
}

export const LOG_LEVEL_ORDER: Readonly<Record<LogLevel, number>> = {
  TRACE: 10,
  DEBUG: 20,
  INFO: 30,
  WARN: 40,
  ERROR: 50,
  FATAL: 60,
  MARK: 70,
};

/** Whether lines of this category come at the rate of requests and reports. */
export const isTraffic = (category: LogCategory) => category === LogCategory.http || category === LogCategory.ws;

import { join } from 'node:path';
import log4js from 'log4js';
import { lastingFile, NOTICED_LINE } from './lastingFile';

export const LOG_FILE_MAX_SIZE = 150 * 1024 * 1024;
/** How long the log files may take to close. */
const CLOSE_LIMIT_MS = 5000;

export const LOG_LEVELS = ['trace', 'debug', 'info', 'warn', 'error', 'fatal', 'mark'] as const;
export type LogLevel = (typeof LOG_LEVELS)[number];
export type Logger = Record<'info' | 'warn' | 'error', (message: string, ...values: unknown[]) => void>;

export const appLog = log4js.getLogger('default');
export const memory = log4js.getLogger('memory');
export default appLog;

/** Puts both log files into this folder from now on. */
export function init(logRoot: string, maxLogSize = LOG_FILE_MAX_SIZE): void {
  const file = (name: string, backups: number) => ({
    type: 'file',
    filename: join(logRoot, name),
    maxLogSize,
    backups,
    compress: true,
    keepFileExt: true,
    layout: NOTICED_LINE,
  });
  try {
    log4js.configure({
      appenders: {
        defaultFile: file('DefaultLog.log', 70),
        memoryFile: file('MemoryLog.log', 20),
        default: { type: lastingFile, file: 'defaultFile' },
        memory: { type: lastingFile, file: 'memoryFile' },
      },
      categories: {
        default: { appenders: ['default'], level: 'info' },
        memory: { appenders: ['memory'], level: 'info' },
      },
      disableClustering: true,
    });
  } catch (error) {
    console.log(`No log can be written in ${logRoot}: ${messageOf(error)}`);
  }
}

/**
 * Closes both log files. A file whose folder could not be written to may never close, and must not keep the console from
 * ending, or from starting anew after a crash.
 */
export function shutdown(): Promise<void> {
  return new Promise((resolve) => {
    const end = (error?: unknown) => {
      clearTimeout(limit);
      if (error) console.log(error);
      resolve();
    };
    const limit = setTimeout(end, CLOSE_LIMIT_MS, 'The log files do not close.');
    log4js.shutdown(end);
  });
}

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** A rejection handler for a step whose failure must not stop anything. */
export const warnOf = (prefix: string) => (error: unknown) => appLog.warn(`${prefix} ${messageOf(error)}`);

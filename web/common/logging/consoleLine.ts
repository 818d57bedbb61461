import { formatLogPrefix } from './config';
import type { LogEntry, LogLevel } from './logEntry';

/** The method of the console for each level. `console.trace` is not used, because it prints a stack with every line. */
const CONSOLE_METHODS: Record<LogLevel, 'debug' | 'info' | 'warn' | 'error'> = {
  TRACE: 'debug',
  DEBUG: 'debug',
  INFO: 'info',
  WARN: 'warn',
  ERROR: 'error',
  FATAL: 'error',
  MARK: 'info',
};

const piece = (value: string | number | undefined, label = '') => ((value ?? '') === '' ? '' : ` [${label}${value}]`);

export function writeConsoleLine(entry: LogEntry): void {
  const prefix =
    formatLogPrefix(entry.category, entry.level) +
    piece(entry.source) +
    piece(entry.pid) +
    piece(entry.workerId) +
    piece(entry.processType) +
    piece(entry.windowId, 'window:') +
    piece(entry.webContentsId, 'webContents:') +
    piece(entry.workerThreadId, 'thread:');
  console[CONSOLE_METHODS[entry.level]](prefix, entry.message, ...(entry.args ?? []));
}

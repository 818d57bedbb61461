import { type Clock, systemClock } from '../platform/clock';
import type { Logger, LogLevel } from './log';

const WINDOW_MS = 60_000;
/**
 * How much of a line is compared with others. The time that takes grows with the square of the length, and holds the
 * windows up.
 */
const COMPARED_LENGTH = 2000;

export interface LogRateLimiterOptions {
  logger?: Pick<Logger, 'warn'>;
  label?: string;
  maxPerMinute?: number;
  maxSameMessage?: number;
  reportStats?: boolean;
  clock?: Clock;
}

export type LogRateLimiter = ReturnType<typeof createLogRateLimiter>;

/**
 * The text of a log line with its ids, query values, drive paths and long numbers folded, so that lines that differ
 * only in these count as one.
 */
export function normalizeLogMessage(message: unknown): string {
  return String(message ?? '')
    .replace(/[0-9a-f]{8}-[0-9a-f-]{27,}/gi, '<id>')
    .replace(/([?&][^=]+=)[^&\s]+/g, '$1<value>')
    .replace(/[a-z]:\\\S+/gi, '<path>')
    .replace(/\b\d{4,}\b/g, '<number>');
}

export function getConsoleMessageLogLevel(level: number): LogLevel {
  return ({ 1: 'info', 2: 'warn', 3: 'error' } as Record<number, LogLevel>)[level] ?? 'debug';
}

export function createLogRateLimiter(options: LogRateLimiterOptions = {}) {
  const { logger, label = 'log', maxPerMinute = 100, maxSameMessage = 3, clock = systemClock } = options;
  const messageCounts = new Map<string, number>();
  let globalCount = 0;
  let droppedCount = 0;
  let totalDroppedCount = 0;
  let lastReset = clock.now();

  function resetWindow(): void {
    lastReset = clock.now();
    globalCount = 0;
    droppedCount = 0;
    messageCounts.clear();
  }

  function refreshWindow(): void {
    if (clock.now() - lastReset > WINDOW_MS) resetWindow();
  }

  function recordDrop(): false {
    droppedCount++;
    totalDroppedCount++;
    return false;
  }

  function shouldLog(message: unknown): boolean {
    refreshWindow();
    if (globalCount >= maxPerMinute) return recordDrop();
    const key = normalizeLogMessage(String(message ?? '').slice(0, COMPARED_LENGTH));
    const count = messageCounts.get(key) ?? 0;
    if (count >= maxSameMessage) return recordDrop();
    globalCount++;
    messageCounts.set(key, count + 1);
    return true;
  }

  function getStats() {
    const dropRate = `${((100 * droppedCount) / (globalCount + droppedCount || 1)).toFixed(1)}%`;
    return { globalCount, droppedCount, totalDroppedCount, uniqueMessages: messageCounts.size, dropRate };
  }

  function scheduleReport(): void {
    const report = () => {
      if (globalCount + droppedCount > 0) logger?.warn(`[${label}限流统计]`, getStats());
      resetWindow();
      scheduleReport();
    };
    clock.after(WINDOW_MS, report, { background: true });
  }

  if (options.reportStats) scheduleReport();
  return { shouldLog, getStats };
}

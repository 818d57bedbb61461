import { formatLogPrefix } from './config';
import { isTraffic, type LogEntry, LogLevel } from './logEntry';
import { logHost } from './logHost';
import { safeStringify } from './safeStringify';

const BATCH_DELAY_MS = 250;
const BATCH_MAX_LINES = 200;

let batch: string[] = [];
let batchTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Writes to the shell's log. A call over the bridge costs as much as a request, so ordinary traffic lines travel
 * together, each with its own time. Any other line goes at once, after those that came before it.
 */
export function writeShellLine({ category, level, source, message, args = [] }: LogEntry): void {
  const text = [message, ...args.map((arg) => (typeof arg === 'string' ? arg : safeStringify(arg)))].join(' ');
  if (!isTraffic(category) || level !== LogLevel.info) {
    sendBatch();
    send(level, source ? `[${source}] ${text}` : text);
    return;
  }

  batch.push(`${formatLogPrefix(category, level)} ${text}`);
  if (batch.length >= BATCH_MAX_LINES) sendBatch();
  else if (batchTimer === undefined) {
    batchTimer = setTimeout(sendBatch, BATCH_DELAY_MS);
    logHost.addEventListener?.('pagehide', sendBatch);
  }
}

function sendBatch(): void {
  clearTimeout(batchTimer);
  batchTimer = undefined;
  if (batch.length === 0) return;
  const text = batch.join('\n');
  batch = [];
  send(LogLevel.info, text);
}

async function send(level: LogLevel, text: string): Promise<void> {
  try {
    await logHost.desktopBridge?.setLog?.({ level }, text);
  } catch {
    // No log is left to tell of the error.
  }
}

import { formatLocalDay, formatLocalTime, padNumber } from './localTime';
import { LogLevel } from './logEntry';

export type LogStoreKind = 'indexeddb' | 'localstorage';

/** The built-in defaults. `LOG_LEVEL` has none of its own: the kind of build chooses between the first two. */
export const LOG_CONFIG = {
  LOG_LEVEL_DEFAULT_DEV: LogLevel.debug,
  LOG_LEVEL_DEFAULT_PROD: LogLevel.info,
  LOG_CONSOLE_FALLBACK: true,
  /** Whether lines go to the desktop shell alone, not to the console or the stored log. Installations use this name. */
  LOG_ELECTRON_ONLY: false,
  LOG_BROWSER_PERSIST: false,
  LOG_BROWSER_STORE: 'indexeddb' as LogStoreKind,
  LOG_BROWSER_KEEP_DAYS: 3,
  LOG_BROWSER_MAX_ITEMS: 5000,
  LOG_BROWSER_PERSIST_MIN_LEVEL: LogLevel.warn,
  LOG_BROWSER_PERSIST_SAMPLE_RATE: 1,
  LOG_BROWSER_PERSIST_MAX_QUEUE: 1000,
  LOG_BROWSER_PERSIST_CATEGORY_ALLOWLIST: [] as readonly string[],
  LOG_BROWSER_PERSIST_CATEGORY_BLOCKLIST: [] as readonly string[],
  LOG_INCLUDE_SOURCE: true,
  LOG_REDACT_KEYS: [
    'password',
    'passwd',
    'pwd',
    'token',
    'accessToken',
    'refreshToken',
    'authorization',
    'session',
    'sessionId',
    'apiKey',
    'secret',
    'secretKey',
    'privateKey',
    'certificate',
    'cert',
  ] as readonly string[],
  LOG_REDACT_REPLACEMENT: '[REDACTED]',
  LOG_SOURCE_ROOT: 'vesko-monorepo',
  LOG_BROWSER_DB_NAME: 'browser-logs',
  PERSIST_FLUSH_DEBOUNCE_MS: 500,
  BROWSER_LOG_MAX_LENGTH: 1000,
};

/** The database of the browser's log. Other pages and versions open it too, so a change needs a new version. */
export const LOG_DB_SCHEMA = {
  version: 3,
  tables: {
    applogs: '++id,bucketDate,[bucketDate+timestamp],timestamp,traceId,source',
    logBuckets: '&key,category,bucketDate,updatedAt',
  },
} as const;

/** How a line begins: "[2024-03-05 09:07:02.045] [category] [level]", in local time. */
export function formatLogPrefix(category: string, level: string, at = new Date()): string {
  return `[${formatLocalDay(at)} ${formatLocalTime(at)}.${padNumber(at.getMilliseconds(), 3)}] [${category}] [${level}]`;
}

/*
 * Gathers the separate readers of the configuration into one object. A logger asks for it at every
 * call, before it chooses the outputs, and builds the entry from the same object, so one line
 * never mixes two states of the configuration.
 */
import { LOG_CONFIG } from './config';
import { LOG_LEVEL_ORDER } from './logEntry';
import {
  isProductionBuild,
  readLogFlag,
  readLogKeepDays,
  readLogLevel,
  readLogList,
  readLogMaxItems,
  readLogMaxQueue,
  readLogSampleRate,
  readLogStore,
  readLogText,
} from './readLogConfig';

/**
 * Taken from the function's result, so a new setting needs no second declaration.
 */
export type LogRuntimeSettings = ReturnType<typeof readLogSettings>;

/** The settings in force. They are read afresh, so a change of `__LOG_CONFIG__` needs no reload. */
export function readLogSettings() {
  // This level counts where `LOG_LEVEL` is absent or names no level, such as 'loud'.
  const buildLevel = isProductionBuild() ? LOG_CONFIG.LOG_LEVEL_DEFAULT_PROD : LOG_CONFIG.LOG_LEVEL_DEFAULT_DEV;
  const minLevel = readLogLevel('LOG_LEVEL', buildLevel);
  const persistLevel = readLogLevel('LOG_BROWSER_PERSIST_MIN_LEVEL', LOG_CONFIG.LOG_BROWSER_PERSIST_MIN_LEVEL);
  // Levels come as a name and as a number, because names have no order: WARN is 40, above INFO
  // with 30.
  return {
    minLevel,
    minLevelOrder: LOG_LEVEL_ORDER[minLevel],
    logConsoleFallback: readLogFlag('LOG_CONSOLE_FALLBACK'),
    logElectronOnly: readLogFlag('LOG_ELECTRON_ONLY'),
    logBrowserPersist: readLogFlag('LOG_BROWSER_PERSIST'),
    logBrowserStore: readLogStore(),
    logBrowserKeepDays: readLogKeepDays(),
    logBrowserMaxItems: readLogMaxItems(),
    logBrowserPersistMinLevel: persistLevel,
    logBrowserPersistMinLevelOrder: LOG_LEVEL_ORDER[persistLevel],
    logBrowserPersistSampleRate: readLogSampleRate(),
    logBrowserPersistMaxQueue: readLogMaxQueue(),
    logBrowserPersistCategoryAllowlist: readLogList('LOG_BROWSER_PERSIST_CATEGORY_ALLOWLIST'),
    logBrowserPersistCategoryBlocklist: readLogList('LOG_BROWSER_PERSIST_CATEGORY_BLOCKLIST'),
    logIncludeSource: readLogFlag('LOG_INCLUDE_SOURCE'),
    redactKeys: readLogList('LOG_REDACT_KEYS'),
    redactReplacement: readLogText('LOG_REDACT_REPLACEMENT'),
  };
}

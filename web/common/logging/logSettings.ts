import { LOG_CONFIG, type LogStoreKind } from './config';
import { LOG_LEVEL_ORDER, LogLevel } from './logEntry';
import { logHost } from './logHost';

type Defaults = typeof LOG_CONFIG;
type KeyOf<Value> = { [Key in keyof Defaults]: Defaults[Key] extends Value ? Key : never }[keyof Defaults];

export type LogRuntimeSettings = ReturnType<typeof readLogSettings>;

const SWITCH_WORDS = new Map([
  ['1', true],
  ['true', true],
  ['0', false],
  ['false', false],
]);
const LEVELS: readonly LogLevel[] = Object.values(LogLevel);
const STORE_KINDS: readonly LogStoreKind[] = ['indexeddb', 'localstorage'];

/** Absent where the code was not built as a page. */
const buildEnvironment: Record<string, unknown> | undefined = import.meta.env;

const asText = (value: unknown) => (typeof value === 'string' ? value : undefined);
const asSwitch = (value: unknown) => SWITCH_WORDS.get(asText(value)?.toLowerCase() ?? '');
const fromPage = (key: string) => logHost.__LOG_CONFIG__?.[key];
const fromProcess = (key: string) => logHost.process?.env?.[key];
const fromBuild = (key: string) => asText(buildEnvironment?.[key]);
/** A process variable hides the build's value even when it is empty. */
const fromEnvironment = (key: string) => fromProcess(key) ?? fromBuild(key);
const firstWord = (key: string) => asText(fromPage(key)) || fromProcess(key) || fromBuild(key);

/** One reader per kind of setting. Each asks `__LOG_CONFIG__`, the process, the build and the defaults, in this order. */
export const readLogConfig = {
  switch(key: KeyOf<boolean>): boolean {
    const given = fromPage(key);
    if (typeof given === 'boolean') return given;
    return asSwitch(fromProcess(key)) ?? asSwitch(fromBuild(key)) ?? LOG_CONFIG[key];
  },

  text: (key: KeyOf<string>): string => asText(fromPage(key)) || fromEnvironment(key) || LOG_CONFIG[key],

  name: (key: KeyOf<string>): string =>
    asText(fromPage(key))?.trim() || fromEnvironment(key)?.trim() || LOG_CONFIG[key],

  number: (key: KeyOf<number>): number => findNumber(key) ?? LOG_CONFIG[key],

  count(key: KeyOf<number>, formerKey?: string): number {
    const count = findNumber(key) ?? (formerKey ? findNumber(formerKey) : undefined) ?? 0;
    return count >= 1 ? Math.floor(count) : LOG_CONFIG[key];
  },

  rate: (key: KeyOf<number>): number => Math.min(1, Math.max(0, findNumber(key) ?? LOG_CONFIG[key])),

  list: (key: KeyOf<readonly string[]>): readonly string[] =>
    findNames(fromPage(key)) ?? findNames(fromEnvironment(key)?.split(',')) ?? LOG_CONFIG[key],

  level(key: 'LOG_LEVEL' | 'LOG_BROWSER_PERSIST_MIN_LEVEL', fallback: LogLevel): LogLevel {
    const word = firstWord(key)?.toUpperCase();
    return LEVELS.find((level) => level === word) ?? fallback;
  },

  store(key: 'LOG_BROWSER_STORE'): LogStoreKind {
    const word = firstWord(key)?.trim().toLowerCase();
    return STORE_KINDS.find((kind) => kind === word) ?? LOG_CONFIG[key];
  },
};

/** The settings in force. They are read afresh, so a change of `__LOG_CONFIG__` needs no reload. */
export function readLogSettings() {
  const read = readLogConfig;
  const buildLevel = isProductionBuild() ? LOG_CONFIG.LOG_LEVEL_DEFAULT_PROD : LOG_CONFIG.LOG_LEVEL_DEFAULT_DEV;
  const minLevel = read.level('LOG_LEVEL', buildLevel);
  const persistLevel = read.level('LOG_BROWSER_PERSIST_MIN_LEVEL', LOG_CONFIG.LOG_BROWSER_PERSIST_MIN_LEVEL);
  return {
    minLevel,
    minLevelOrder: LOG_LEVEL_ORDER[minLevel],
    logConsoleFallback: read.switch('LOG_CONSOLE_FALLBACK'),
    logElectronOnly: read.switch('LOG_ELECTRON_ONLY'),
    logBrowserPersist: read.switch('LOG_BROWSER_PERSIST'),
    logBrowserStore: read.store('LOG_BROWSER_STORE'),
    logBrowserKeepDays: read.count('LOG_BROWSER_KEEP_DAYS'),
    logBrowserMaxItems: read.count('LOG_BROWSER_MAX_ITEMS', 'LOG_BROWSER_MAX_RECORDS'),
    logBrowserPersistMinLevel: persistLevel,
    logBrowserPersistMinLevelOrder: LOG_LEVEL_ORDER[persistLevel],
    logBrowserPersistSampleRate: read.rate('LOG_BROWSER_PERSIST_SAMPLE_RATE'),
    logBrowserPersistMaxQueue: read.count('LOG_BROWSER_PERSIST_MAX_QUEUE'),
    logBrowserPersistCategoryAllowlist: read.list('LOG_BROWSER_PERSIST_CATEGORY_ALLOWLIST'),
    logBrowserPersistCategoryBlocklist: read.list('LOG_BROWSER_PERSIST_CATEGORY_BLOCKLIST'),
    logIncludeSource: read.switch('LOG_INCLUDE_SOURCE'),
    redactKeys: read.list('LOG_REDACT_KEYS'),
    redactReplacement: read.text('LOG_REDACT_REPLACEMENT'),
  };
}

export function isProductionBuild(): boolean {
  const mode = logHost.process?.env
    ? (fromProcess('NODE_ENV') ?? '')
    : fromBuild('MODE') || fromBuild('NODE_ENV') || fromBuild('BUILD_ENV') || undefined;
  if (mode !== undefined) return mode.toLowerCase() === 'production';
  return asSwitch(String(buildEnvironment?.PROD)) ?? false;
}

function findNumber(key: string): number | undefined {
  const given = fromPage(key);
  if (typeof given === 'number' && Number.isFinite(given)) return given;
  const parsed = Number(fromEnvironment(key)?.trim() || Number.NaN);
  return Number.isFinite(parsed) ? parsed : undefined;
}

function findNames(list: unknown): string[] | undefined {
  if (!Array.isArray(list)) return undefined;
  const names = list.flatMap((item) => asText(item)?.trim() || []);
  return names.length > 0 ? names : undefined;
}

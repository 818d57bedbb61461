// Reads the log settings. Each function asks the page, the process, the build and the defaults, in this order, and asks
// them anew each time.
import { LOG_CONFIG, type LogStoreKind } from './config';
import { LogLevel } from './logEntry';
import { logHost } from './logHost';

type Defaults = typeof LOG_CONFIG;
type KeyOf<Value> = { [Key in keyof Defaults]: Defaults[Key] extends Value ? Key : never }[keyof Defaults];

const SWITCH_WORDS = new Map([
  ['1', true],
  ['true', true],
  ['0', false],
  ['false', false],
]);
/** The former name of `LOG_BROWSER_MAX_ITEMS`, which still counts. */
const FORMER_MAX_ITEMS = 'LOG_BROWSER_MAX_RECORDS';
const LEVELS: readonly LogLevel[] = Object.values(LogLevel);
const STORE_KINDS: readonly LogStoreKind[] = ['indexeddb', 'localstorage'];

/** The settings that were built into the page. Absent where the code was not built as a page. */
const buildEnvironment: Record<string, unknown> | undefined = import.meta.env;

let pageSettings: Readonly<Record<string, unknown>> = {};

/** Gives this page or thread settings of its own, which come before those of `__LOG_CONFIG__`. */
export function setPageLogSettings(settings: Readonly<Record<string, unknown>> = {}): void {
  pageSettings = settings;
}

export const pageLogSetting = (key: string): unknown => pageSettings[key];

/** All that the page says about its log, to be handed to a thread. */
export const listPageLogSettings = () => ({ ...logHost.__LOG_CONFIG__, ...pageSettings });

const asText = (value: unknown) => (typeof value === 'string' ? value : undefined);
const asFlag = (value: unknown) => SWITCH_WORDS.get(asText(value)?.toLowerCase() ?? '');
const fromPage = (key: string) => pageLogSetting(key) ?? logHost.__LOG_CONFIG__?.[key];
const fromProcess = (key: string) => logHost.process?.env?.[key];
const fromBuild = (key: string) => asText(buildEnvironment?.[key]);
/** Reads a setting of the process, else one of the build. An empty one of the process hides that of the build. */
const fromEnvironment = (key: string) => fromProcess(key) ?? fromBuild(key);
const firstWord = (key: string) => asText(fromPage(key)) || fromProcess(key) || fromBuild(key);

export function readLogFlag(key: KeyOf<boolean>, fallback = LOG_CONFIG[key]): boolean {
  const given = fromPage(key);
  if (typeof given === 'boolean') return given;
  return asFlag(fromProcess(key)) ?? asFlag(fromBuild(key)) ?? fallback;
}

export const readLogText = (key: KeyOf<string>, fallback: string = LOG_CONFIG[key]): string =>
  asText(fromPage(key)) || fromEnvironment(key) || fallback;

/** Reads a name, without the blanks around it. */
const readLogName = (key: KeyOf<string>, fallback: string = LOG_CONFIG[key]): string =>
  asText(fromPage(key))?.trim() || fromEnvironment(key)?.trim() || fallback;

export const readLogList = (
  key: KeyOf<readonly string[]>,
  fallback: readonly string[] = LOG_CONFIG[key],
): readonly string[] => findNames(fromPage(key)) ?? findNames(fromEnvironment(key)?.split(',')) ?? fallback;

export const readLogNumber = (key: KeyOf<number>, fallback: number = LOG_CONFIG[key]): number =>
  findNumber(key) ?? fallback;

export function readLogLevel(key: 'LOG_LEVEL' | 'LOG_BROWSER_PERSIST_MIN_LEVEL', fallback: LogLevel): LogLevel {
  const word = firstWord(key)?.toUpperCase();
  return LEVELS.find((level) => level === word) ?? fallback;
}

export function readLogStore(fallback = LOG_CONFIG.LOG_BROWSER_STORE): LogStoreKind {
  const word = firstWord('LOG_BROWSER_STORE')?.trim().toLowerCase();
  return STORE_KINDS.find((kind) => kind === word) ?? fallback;
}

const toCount = (value: number | undefined, fallback: number) => (value && value >= 1 ? Math.floor(value) : fallback);

export const readLogKeepDays = (fallback = LOG_CONFIG.LOG_BROWSER_KEEP_DAYS): number =>
  toCount(findNumber('LOG_BROWSER_KEEP_DAYS'), fallback);

export const readLogMaxItems = (fallback = LOG_CONFIG.LOG_BROWSER_MAX_ITEMS): number =>
  toCount(findNumber('LOG_BROWSER_MAX_ITEMS') ?? findNumber(FORMER_MAX_ITEMS), fallback);

export const readLogMaxQueue = (fallback = LOG_CONFIG.LOG_BROWSER_PERSIST_MAX_QUEUE): number =>
  toCount(findNumber('LOG_BROWSER_PERSIST_MAX_QUEUE'), fallback);

export const readLogSampleRate = (fallback = LOG_CONFIG.LOG_BROWSER_PERSIST_SAMPLE_RATE): number =>
  Math.min(1, Math.max(0, readLogNumber('LOG_BROWSER_PERSIST_SAMPLE_RATE', fallback)));

export const readLogSourceRoot = (): string => readLogName('LOG_SOURCE_ROOT');
export const readLogDatabaseName = (): string => readLogName('LOG_BROWSER_DB_NAME');

export function isProductionBuild(): boolean {
  const mode = logHost.process?.env
    ? (fromProcess('NODE_ENV') ?? '')
    : fromBuild('MODE') || fromBuild('NODE_ENV') || fromBuild('BUILD_ENV') || undefined;
  if (mode !== undefined) return mode.toLowerCase() === 'production';
  return asFlag(String(buildEnvironment?.PROD)) ?? false;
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

import { writeConsoleLine } from './consoleLine';
import { isTraffic, LOG_LEVEL_ORDER, type LogCategory, type LogEntry, type LogLevel } from './logEntry';
import { isDesktopShell } from './logHost';
import type { LogRuntimeSettings } from './logSettings';
import { writeShellLine } from './shellLog';

/** Keeps lines in the browser. It must return at once. */
export interface LogStore {
  persist(entry: LogEntry): void;
}

type Output = (entry: LogEntry) => void;

let logStore: LogStore | undefined;

/** Sets where lines are kept in the browser. Without a store none are, whatever the settings say. */
export function setLogStore(store: LogStore | undefined): void {
  logStore = store;
}

/** Chooses where a line goes. This comes before the line is built, so that one that nobody takes costs nothing. */
export function chooseOutputs(level: LogLevel, category: LogCategory, settings: LogRuntimeSettings): Output[] {
  if (LOG_LEVEL_ORDER[level] < settings.minLevelOrder) return [];
  const outputs: Output[] = [];
  if (settings.logConsoleFallback && !settings.logElectronOnly && !isTraffic(category)) {
    outputs.push(writeConsoleLine);
  }
  if (isDesktopShell()) outputs.push(writeShellLine);
  else if (logStore && isWorthStoring(level, category, settings)) outputs.push((entry) => logStore?.persist(entry));
  return outputs;
}

function isWorthStoring(level: LogLevel, category: LogCategory, settings: LogRuntimeSettings): boolean {
  const { logBrowserPersistCategoryAllowlist: allowed, logBrowserPersistSampleRate: rate } = settings;
  return (
    settings.logBrowserPersist &&
    !settings.logElectronOnly &&
    LOG_LEVEL_ORDER[level] >= settings.logBrowserPersistMinLevelOrder &&
    (allowed.length === 0 || allowed.includes(category)) &&
    !settings.logBrowserPersistCategoryBlocklist.includes(category) &&
    rate > 0 &&
    Math.random() <= rate
  );
}

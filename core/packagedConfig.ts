import type { WindowOptions } from '../platform/index';

/** The `app` record. Pages get every key of it, also those that the shell does not know. */
export interface AppRecord {
  appName?: string;
  /** "pc" is the desktop; every other value is a hardware console. */
  runtime?: string;
  brand?: string;
  version?: string;
  productName?: string;
  httpURL?: string;
  supportLang?: string[];
  /** Whether the page stands in a tab, so that only the browser can place its window. The shell sets it. */
  isTab?: boolean;
  /** Whether the window had no page for a while before this one. The shell sets it. */
  wasAway?: boolean;
  /** What the addresses of services begin with for the page in a tab. The shell sets it. */
  servicePrefix?: string;
  [key: string]: unknown;
}

export interface PageRequest {
  /** Path segments of the page's index document below the application root. */
  fileUrl?: string[];
  routerData?: string;
  /** A complete address, which is used instead of `fileUrl`. */
  url?: string;
}

export interface WindowOptionsRecord extends PageRequest, Omit<WindowOptions, 'preload'> {
  name?: string;
  /** Whether the page loads only after the device service has answered. */
  beat?: boolean;
  /** The display that the window belongs to: 0 is the main one, 1 or more the key screen of a hardware console. */
  area?: number;
  max?: boolean;
  id?: string;
}

/** The packaged configuration: `app`, and a window record for each application and each child window. */
export interface PackagedConfig {
  app?: AppRecord;
  [name: string]: unknown;
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export function getWindowRecord(config: PackagedConfig, name: string): WindowOptionsRecord | undefined {
  const record = config[name];
  return isRecord(record) ? record : undefined;
}

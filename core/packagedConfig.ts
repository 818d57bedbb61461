import type { WindowOptions } from '../platform/index';

/** Pages get every key of this record, also those that the shell does not know. */
export interface AppRecord {
  appName?: string;
  /** "pc" is the desktop; every other value is a hardware console. */
  runtime?: string;
  brand?: string;
  version?: string;
  productName?: string;
  httpURL?: string;
  supportLang?: string[];
  [key: string]: unknown;
}

export interface PageRequest {
  /** Path segments of the page's index document below the application root. */
  fileUrl?: string[];
  routerData?: string;
  /** A complete address that is used instead. */
  url?: string;
}

export interface WindowOptionsRecord extends PageRequest, Omit<WindowOptions, 'preload'> {
  name?: string;
  /** The page loads only after the device service has answered. */
  beat?: boolean;
  /** 0 is the main display, 1 or more the key screen of a hardware console. */
  area?: number;
  max?: boolean;
  id?: string;
}

/** Beside `app` there is one window record per application and per child window. */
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

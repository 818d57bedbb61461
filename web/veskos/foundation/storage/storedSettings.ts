// The page's small settings, such as which sections are folded. They are stored as one map in the page's database, which
// all windows of the console share.
import { isRecord } from '../../../common/isRecord';
import { DBManager } from './dbManager';

type StoredSettings = Readonly<Record<string, unknown>>;

const SETTINGS_KEY = 'stored-settings';

/** The last change. Changes are made in their order, and reading waits for them. */
let last: Promise<unknown> = Promise.resolve();

const readStoredSettings = async (): Promise<StoredSettings> =>
  (await DBManager.getInstance().getItem<StoredSettings>(SETTINGS_KEY)) ?? {};

export async function getStoredSetting(key: string): Promise<unknown> {
  if (!key) return undefined;
  await last;
  return (await readStoredSettings())[key];
}

export const setStoredSetting = (key: string, value: unknown): Promise<void> =>
  mergeStoredSettings(key ? { [key]: value } : {});

export function mergeStoredSettings(settings: StoredSettings): Promise<void> {
  if (Object.keys(settings).length === 0) return Promise.resolve();
  const written = last.then(() =>
    DBManager.getInstance().changeItem(SETTINGS_KEY, (stored) => ({ ...(isRecord(stored) && stored), ...settings })),
  );
  last = written.catch(() => undefined);
  return written;
}

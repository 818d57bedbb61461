// The page's small settings, such as which sections are folded. They are stored as one map in the page's database.
import { DBManager } from './dbManager';

type StoredSettings = Readonly<Record<string, unknown>>;

const SETTINGS_KEY = 'stored-settings';

/** The last change. Every change reads the map and writes it back, so each waits for the one before. */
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
  const written = last.then(async () =>
    DBManager.getInstance().setItem(SETTINGS_KEY, { ...(await readStoredSettings()), ...settings }),
  );
  last = written.catch(() => undefined);
  return written;
}

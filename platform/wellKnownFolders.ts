/*
 * Turns a folder name into a path: 'temp' and 'appData' have rules of their own, the others are
 * looked up below the home folder, and an unknown name throws.
 */
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';

const IN_HOME = new Map([
  ['home', ''],
  ['desktop', 'Desktop'],
  ['documents', 'Documents'],
  ['downloads', 'Downloads'],
  ['music', 'Music'],
  ['pictures', 'Pictures'],
  ['videos', 'Videos'],
]);

/** With `ownHome`, the folders of the user lie below it and the real ones stay untouched. */
export function getWellKnownFolder(name: string, ownHome?: string): string {
  if (name === 'temp') return tmpdir();
  if (name === 'appData') return ownHome ? join(ownHome, 'user-data') : getAppDataFolder();
  const folder = IN_HOME.get(name);
  if (folder === undefined) throw new Error(`Unknown folder name: ${name}`);
  return join(ownHome ?? homedir(), folder);
}

function getAppDataFolder(): string {
  // With `||` an empty variable counts as unset too, so the default below the home folder is used.
  if (process.platform === 'win32') return process.env.APPDATA || join(homedir(), 'AppData', 'Roaming');
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support');
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config');
}

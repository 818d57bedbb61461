import type { Stats } from 'node:fs';
import { readdir, readFile, stat } from 'node:fs/promises';
import { basename, dirname, join, resolve } from 'node:path';
import type { FileFilter } from '../index';

export interface FolderEntry {
  name: string;
  path: string;
  isFolder: boolean;
  size: number;
  modifiedMs: number;
}

export interface ChoiceRules {
  isSaving: boolean;
  takesFiles: boolean;
  takesFolders: boolean;
  takesMany: boolean;
}

/** What happens after the dialog's button was pressed. */
export type Verdict =
  | { kind: 'chosen'; paths: string[] }
  | { kind: 'enter'; folder: string }
  | { kind: 'replaces'; name: string }
  | { kind: 'missing'; name: string }
  | { kind: 'nothing' };

const statOrNone = (path: string): Promise<Stats | undefined> => stat(path).catch(() => undefined);

/**
 * How many entries are read side by side. A network drive that is away holds each reading for a minute, and the shell
 * has only so many of them for all files.
 */
const READINGS = 8;

async function statAll(paths: readonly string[]): Promise<(Stats | undefined)[]> {
  const found: (Stats | undefined)[] = [];
  const rest = paths.entries();
  const read = async () => {
    for (const [index, path] of rest) found[index] = await statOrNone(path);
  };
  await Promise.all(Array.from({ length: READINGS }, read));
  return found;
}

const getExtensions = (filter: FileFilter | undefined) =>
  !filter?.extensions || filter.extensions.includes('*')
    ? []
    : filter.extensions.map((text) => `.${text.toLowerCase()}`);

function passes(name: string, filter: FileFilter | undefined): boolean {
  const extensions = getExtensions(filter);
  return extensions.length === 0 || extensions.some((extension) => name.toLowerCase().endsWith(extension));
}

/** The entries of a folder: first folders, then files that pass the filter, each by name. Hidden ones are left out. */
export async function listFolder(folder: string, rules: ChoiceRules, filter?: FileFilter): Promise<FolderEntry[]> {
  const names = (await readdir(folder)).filter((name) => !name.startsWith('.'));
  const found = await statAll(names.map((name) => join(folder, name)));
  return names
    .flatMap((name, index): FolderEntry[] => {
      const stats = found[index];
      if (!stats || !(stats.isDirectory() || (rules.takesFiles && passes(name, filter)))) return [];
      const { size, mtimeMs: modifiedMs } = stats;
      return [{ name, path: join(folder, name), isFolder: stats.isDirectory(), size, modifiedMs }];
    })
    .sort(
      (a, b) => Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name, undefined, { numeric: true }),
    );
}

/** The folder that a dialog shows at once, before any disk has answered. */
export function guessStart(defaultPath: string | undefined, home: string, { isSaving }: ChoiceRules): string {
  const path = resolve(home, defaultPath ?? '');
  return isSaving && path !== resolve(home) ? dirname(path) : path;
}

/** Where a dialog opens: the nearest folder of the default path that exists, and the file name that it suggests. */
export async function findStart(
  defaultPath: string | undefined,
  home: string,
): Promise<{ folder: string; name: string }> {
  const path = resolve(home, defaultPath ?? '');
  if (await isFolder(path)) return { folder: path, name: '' };
  let folder = dirname(path);
  while (!(await statOrNone(folder)) && folder !== dirname(folder)) folder = dirname(folder);
  return { folder, name: defaultPath ? basename(path) : '' };
}

export const isFolder = async (path: string): Promise<boolean> => (await statOrNone(path))?.isDirectory() ?? false;

/** Tells one folder from another that has taken its path, as that of the next stick may. */
export async function identifyFolder(path: string): Promise<string | undefined> {
  const stats = await statOrNone(path);
  return stats && `${stats.dev}:${stats.ino}:${await readPlugNumber(stats.dev)}`;
}

/**
 * Reads how many disks had been plugged in when this one was. On Linux the next stick gets the device number of the last
 * one, and an empty folder has nothing else to tell them apart. A partition has the number of its disk.
 */
async function readPlugNumber(device: number): Promise<string> {
  const place = `/sys/dev/block/${(device >>> 8) & 0xfff}:${(device & 0xff) | ((device >>> 12) & 0xfff00)}`;
  const read = (path: string) => readFile(`${path}/diskseq`, 'utf8');
  return read(place).catch(() => read(`${place}/..`).catch(() => ''));
}

export async function judgeChoice(
  { folder, names, filter, mayReplace }: { folder: string; names: string[]; filter?: FileFilter; mayReplace: boolean },
  rules: ChoiceRules,
): Promise<Verdict> {
  const paths = names.slice(0, rules.takesMany ? undefined : 1).map((name) => resolve(folder, name));
  const [first] = paths;
  if (!first && !rules.takesFolders) return { kind: 'nothing' };
  if (!first) return (await isFolder(folder)) ? { kind: 'chosen', paths: [folder] } : { kind: 'missing', name: folder };

  const found = await statAll(paths);
  const firstFolder = paths.find((_, index) => found[index]?.isDirectory());
  if (firstFolder && !rules.takesFolders) return { kind: 'enter', folder: firstFolder };

  if (rules.isSaving) {
    // A dot in the name, as in "Foyer 2.0", is no extension: without one the file would never be offered again.
    const path = passes(first, filter) ? first : first + (getExtensions(filter)[0] ?? '');
    if (!(await isFolder(dirname(path)))) return { kind: 'missing', name: dirname(path) };
    if (!mayReplace && (await statOrNone(path))) return { kind: 'replaces', name: basename(path) };
    return { kind: 'chosen', paths: [path] };
  }
  const missing = paths.find((_, index) => !found[index] || !(rules.takesFiles || found[index].isDirectory()));
  return missing ? { kind: 'missing', name: basename(missing) } : { kind: 'chosen', paths };
}

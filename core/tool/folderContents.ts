import { lstat, readdir } from 'node:fs/promises';
import { extname, join } from 'node:path';

export const SMART_SCREEN_IMAGE_EXTENSIONS = ['.png', '.bmp', '.jpg', '.jpeg'];

/** The size of all files below a folder that count. Links are neither counted nor followed. */
async function sumFileSizes(folder: string, counts: (name: string) => boolean): Promise<number> {
  let total = 0;
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) total += await sumFileSizes(path, counts);
    else if (entry.isFile() && counts(entry.name)) total += (await lstat(path)).size;
  }
  return total;
}

export const calculateDirTotalSize = (folder: string) => sumFileSizes(folder, () => true);

export const calculateDirImageTotalSize = (folder: string) =>
  sumFileSizes(folder, (name) => SMART_SCREEN_IMAGE_EXTENSIONS.includes(extname(name).toLowerCase()));

/** The direct subfolders that hold an entry with this ending. */
export async function findFoldersWithJSFiles(folder: string, ending = '.ico'): Promise<string[]> {
  const found: string[] = [];
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory() && (await readdir(path)).some((name) => name.endsWith(ending))) found.push(path);
  }
  return found;
}

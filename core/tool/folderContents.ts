import { lstatSync, readdirSync } from 'node:fs';
import { extname, join } from 'node:path';

export const SMART_SCREEN_IMAGE_EXTENSIONS = ['.png', '.bmp', '.jpg', '.jpeg'];

/** The size of all files below a folder that count. Links are neither counted nor followed. */
function sumFileSizes(folder: string, counts: (name: string) => boolean): number {
  let total = 0;
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) total += sumFileSizes(path, counts);
    else if (entry.isFile() && counts(entry.name)) total += lstatSync(path).size;
  }
  return total;
}

export const calculateDirTotalSize = (folder: string) => sumFileSizes(folder, () => true);

export const calculateDirImageTotalSize = (folder: string) =>
  sumFileSizes(folder, (name) => SMART_SCREEN_IMAGE_EXTENSIONS.includes(extname(name).toLowerCase()));

/** The direct subfolders that hold an entry with this ending. */
export const findFoldersWithJSFiles = (folder: string, ending = '.ico') =>
  readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map((entry) => join(folder, entry.name))
    .filter((subfolder) => readdirSync(subfolder).some((name) => name.endsWith(ending)));

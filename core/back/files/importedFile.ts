import { readFile } from 'node:fs/promises';
import { basename } from 'node:path';
import { appLog } from '../../log';
import type { ImportedFile } from './fileRequests';

/** How many bytes all files of one import may have together. */
export const MOST_IMPORT_BYTES = 1024 ** 3;

/** Reads a file for a page. One that has vanished since its test comes without bytes. */
export async function readForPage(path: string, failureLine: string): Promise<ImportedFile> {
  const fileData = await readFile(path).catch(() => void appLog.error(failureLine, path));
  return { fileData, name: basename(path), type: path.slice(path.lastIndexOf('.') + 1) };
}

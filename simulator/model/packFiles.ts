import { extname } from 'node:path';
import type { Files } from './machine';

const KEPT_FILE = /files\/[0-9a-f]{32}\.[a-z0-9]+/g;

/** The kept files that these records name, as Base64 by their paths, for a file that takes the records elsewhere. */
export const packFiles = (files: Files, records: unknown): Record<string, string> =>
  Object.fromEntries(
    [...new Set(JSON.stringify(records).match(KEPT_FILE))].map((path) => [
      path,
      Buffer.from(files.read(path) ?? []).toString('base64'),
    ]),
  );

/** Keeps packed files again. Their digests give them the paths at which the records look for them. */
export function unpackFiles(files: Files, packed: Record<string, string>): void {
  for (const [path, text] of Object.entries(packed)) files.keep(Buffer.from(text, 'base64'), extname(path));
}

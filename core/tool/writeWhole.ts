import { randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { open, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** Replaces a file by this content, or leaves it as it was: a disk can be full or pulled out in the middle. */
export async function writeWhole(path: string, content: Uint8Array | AsyncIterable<Uint8Array>): Promise<void> {
  // The unfinished file has a short name of its own: that of the target may be as long as a name can be.
  const unfinished = join(dirname(path), `${randomUUID().slice(0, 8)}.part`);
  try {
    const file = await open(unfinished, 'wx');
    try {
      await writeFile(file, content);
      await file.sync();
    } finally {
      await file.close();
    }
    await rename(unfinished, path);
  } catch (error) {
    await rm(unfinished, { force: true }).catch(() => {});
    throw error;
  }
}

/** Copies a file, and leaves an older one at the target as it was when that fails. */
export const copyWhole = (source: string, target: string): Promise<void> => writeWhole(target, readOnDemand(source));

/**
 * Opens a file only once its content is wanted. A mere stream opens it at once. It would stay open when the target cannot
 * be written, and could fail before anyone listens to it.
 */
async function* readOnDemand(path: string): AsyncGenerator<Uint8Array> {
  yield* createReadStream(path);
}

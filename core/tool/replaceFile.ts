import { randomUUID } from 'node:crypto';
import { open, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';

type Bytes = Uint8Array | AsyncIterable<Uint8Array>;

/** What a file gets. Content that takes its time is given as a function. */
export type Content = Bytes | (() => Promise<Bytes>);

/** Names a file beside the target for what is not complete. It is short, since the target may be as long as a name can be. */
export const nameUnfinished = (path: string): string => join(dirname(path), `${randomUUID().slice(0, 8)}.part`);

/**
 * Replaces a file by this content, or leaves it as it was: a disk can be full or pulled out in the middle. The disk is
 * opened before the content comes, so that another one which takes its place meanwhile gets nothing.
 */
export async function replaceFile(
  path: string,
  content: Content,
  { unfinished = nameUnfinished(path), ...options }: { unfinished?: string; signal?: AbortSignal; mode?: number },
): Promise<void> {
  const { signal, mode } = options;
  const stopped = new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  stopped.catch(() => {});
  try {
    const file = await open(unfinished, 'wx', mode);
    try {
      const made = typeof content === 'function' ? await Promise.race([content(), stopped]) : content;
      await writeFile(file, made, { signal });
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

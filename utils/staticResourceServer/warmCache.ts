/*
 * Loads the hashed assets below the server's `web` folder through the page session, so that they
 * are cached before a page asks for them. The folder is walked first, then several workers share
 * one list of files until it is used up. A failed fetch is counted and does not stop the others.
 */
import { readdir } from 'node:fs/promises';
import { join, relative, sep } from 'node:path';
import type { Logger } from '../../core/log';
import type { PageSession } from '../../platform/index';
import { isHashedAsset } from './fileKinds';
import { getStaticResourceServer } from './index';

export const CACHE_WARM_CONCURRENCY = 6;

interface WarmOptions {
  logger?: Logger;
  session?: Pick<PageSession, 'fetchCached'>;
  concurrency?: number;
}

/** Fetches every hashed asset once, so that the pages find it in their cache. */
export async function warmStaticResourceCache({
  logger = console,
  session,
  concurrency = CACHE_WARM_CONCURRENCY,
}: WarmOptions) {
  const server = getStaticResourceServer();
  if (!server || !session) return { warmed: 0, failed: 0, total: 0 };

  const files = await collectCacheWarmAssets(join(server.rootPath, 'web'));
  // All workers draw from this one iterator, so each file goes to exactly one of them.
  const cursor = files.values();
  let warmed = 0;
  const work = async () => {
    for (const file of cursor) {
      // Each segment is encoded alone so that the slashes stay: `web/a b.js` becomes
      // `web/a%20b.js`.
      const path = relative(server.rootPath, file).split(sep).map(encodeURIComponent).join('/');
      try {
        const status = await session.fetchCached(`${server.origin}/${path}`);
        if (status >= 200 && status < 300) warmed++;
      } catch (error) {
        logger.warn('[static-resource-server] cache warm failed:', error);
      }
    }
  };
  await Promise.all(Array.from({ length: concurrency }, work));

  // A status outside 200 to 299 counts as failed too, though only a thrown error is logged.
  const [total, failed] = [files.length, files.length - warmed];
  logger.info(`[static-resource-server] cache warm finished: ${warmed}/${total}, failed: ${failed}`);
  return { warmed, failed, total };
}

export async function collectCacheWarmAssets(folder: string): Promise<string[]> {
  const files: string[] = [];
  // A folder that cannot be read counts as empty.
  for (const entry of await readdir(folder, { withFileTypes: true }).catch(() => [])) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) files.push(...(await collectCacheWarmAssets(path)));
    else if (entry.isFile() && isHashedAsset(path)) files.push(path);
  }
  return files;
}

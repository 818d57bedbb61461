import { existsSync, lstatSync, mkdirSync } from 'node:fs';
import { lstat, readdir, rmdir, unlink } from 'node:fs/promises';
import { join } from 'node:path';
import { type Logger, messageOf } from '../core/log';
import { getSystemTempDir, pointTempVariablesAt, sanitizeAppTempKey } from './earlyNamespacedTempEnv';

export { getSystemTempDir, sanitizeAppTempKey };

export const APP_TEMP_SUBDIRS = ['upgrade', 'plugIn'] as const;

export interface ManagedTempPaths {
  namespace: string;
  root: string;
  subdirs: string[];
}

export interface TempCleanupStats extends ManagedTempPaths {
  removed: number;
  bytesFreed: number;
}

/** The browser's cache. It is also the sign by which the next start knows the folder around it, so it is never removed. */
const DISK_CACHE = 'chromium-disk-cache';
const MOST_FOREIGN_FOLDERS = 9;

/** The temp folder that this start has made for itself. No other folder is ever cleaned. */
let bound: { namespace: string; root: string } | undefined;

/** Makes the application's temp folder and points the process at it. On failure the system's folder stays in use. */
export function configureNamespacedAppTemp(appName: string): string {
  bound = undefined;
  pointTempVariablesAt(getSystemTempDir());
  const root = makeOwnFolder(join(getSystemTempDir(), sanitizeAppTempKey(appName)));
  bound = { namespace: appName || 'default', root };
  pointTempVariablesAt(root);
  return root;
}

/**
 * Makes a folder that only this application uses, or finds the one of its last start. Everyone may write to the system's
 * temp folder, so what lies there under our name need not be ours. Then the folder gets a number.
 */
function makeOwnFolder(wanted: string): string {
  for (let count = 1; count <= MOST_FOREIGN_FOLDERS; count++) {
    const path = count === 1 ? wanted : `${wanted}-${count}`;
    const isFree = !lstatSync(path, { throwIfNoEntry: false });
    if (isFree) mkdirSync(join(path, DISK_CACHE), { recursive: true, mode: 0o700 });
    const stats = lstatSync(path);
    const isOfUser = stats.isDirectory() && stats.uid === (process.getuid?.() ?? stats.uid);
    // Another program of the same user would not have the browser's cache in its folder.
    if (isOfUser && existsSync(join(path, DISK_CACHE))) return path;
  }
  throw new Error(`${wanted} and all folders beside it are links or belong to others`);
}

export const getAppTempRoot = () => bound?.root ?? getSystemTempDir();
export const getAppTempNamespace = () => bound?.namespace ?? 'default';
export const getAppTempSubdir = (name: (typeof APP_TEMP_SUBDIRS)[number]) => join(getAppTempRoot(), name);
export const getChromiumDiskCacheDir = () => join(getAppTempRoot(), DISK_CACHE);

export const getManagedTempPaths = (): ManagedTempPaths => ({
  namespace: getAppTempNamespace(),
  root: getAppTempRoot(),
  subdirs: APP_TEMP_SUBDIRS.map(getAppTempSubdir),
});

/** Deletes what the last run left behind. Only the holder of the single-instance lock may call it. */
export async function cleanStaleTempFiles({ logger, maxAgeMs = 0 }: { logger?: Logger; maxAgeMs?: number } = {}) {
  const stats: TempCleanupStats = { ...getManagedTempPaths(), removed: 0, bytesFreed: 0 };
  const place = `namespace=${stats.namespace}, root=${stats.root}`;
  if (!bound || !existsSync(bound.root)) {
    logger?.info(`[temp-cleanup] 目录不存在, 跳过: ${place}`);
    return stats;
  }

  await cleanAppTempTree(bound.root, maxAgeMs, logger, stats);
  const megabytes = (stats.bytesFreed / 1024 / 1024).toFixed(2);
  logger?.info(
    `[temp-cleanup] ${stats.removed > 0 ? `已清理 ${stats.removed} 项, 约 ${megabytes} MB` : '无需清理'}, ${place}`,
  );
  return stats;
}

/** Links are neither followed nor deleted. */
export async function cleanAppTempTree(
  folder: string,
  maxAgeMs: number,
  logger: Logger | undefined,
  stats: TempCleanupStats,
) {
  const names = await readdir(folder).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') logger?.warn(`[temp-cleanup] 读取目录失败: ${folder}, ${error.message}`);
    return [];
  });
  for (const name of names) {
    const path = join(folder, name);
    const entry = await lstat(path).catch(() => undefined);
    if (entry?.isDirectory()) {
      await cleanAppTempTree(path, maxAgeMs, logger, stats);
      // This fails for a folder that is not empty, which then stays.
      if (name !== DISK_CACHE) await rmdir(path).catch(() => {});
    } else if (entry?.isFile() && (maxAgeMs <= 0 || Date.now() - entry.mtimeMs >= maxAgeMs)) {
      try {
        await unlink(path);
        stats.removed++;
        stats.bytesFreed += entry.size;
      } catch (error) {
        logger?.warn(`[temp-cleanup] 删除失败: ${path}, ${messageOf(error)}`);
      }
    }
  }
}

import { readdir, rm } from 'node:fs/promises';
import systemPath, { type PlatformPath } from 'node:path';
import type { FolderCleanUp } from './back/files/fileRequests';
import { messageOf } from './log';
import { isThere } from './tool/isThere';

export const STORAGE_TYPES = ['data', 'log'];
export const SERVER_TYPES = ['veskoserver', 'bxserver'];

type PathRules = Pick<PlatformPath, 'sep' | 'normalize' | 'join' | 'relative' | 'basename' | 'dirname' | 'isAbsolute'>;

export interface StorageTools {
  path?: PathRules;
  files?: {
    list(folder: string): Promise<string[]>;
    exists(path: string): Promise<boolean>;
    remove(path: string): Promise<void>;
  };
}

const SYSTEM_FILES = {
  list: (folder: string) => readdir(folder).catch(() => []),
  exists: isThere,
  remove: (path: string) => rm(path, { recursive: true }),
};

/** Deletes the folders that a virtual device has left. The result says for each folder how that went. */
export async function deleteVirtualDeviceFolders(
  prefix: string,
  requested: string,
  { path = systemPath, files = SYSTEM_FILES }: StorageTools = {},
): Promise<FolderCleanUp> {
  const { folder, isInside } = normalizeRequestedPath(prefix, requested, path);
  // Anything outside the prefix is refused. The prefix is the data folder of all programs of this machine.
  if (!isInside) return { code: 1, requestedPath: folder, targets: [] };

  /** The folder as it is spelt on the disk. The servers write its name with capitals, which many disks tell apart. */
  async function findOnDisk(target: string): Promise<string> {
    const [server, sn] = [path.dirname(target), path.basename(target)];
    const parent = path.dirname(server);
    const spelled = (await files.list(parent)).find(
      (name) => name.toLowerCase() === path.basename(server).toLowerCase(),
    );
    return spelled ? path.join(parent, spelled, sn) : target;
  }

  const wanted = await Promise.all(getVirtualDeviceCleanupPaths(prefix, requested, path).map(findOnDisk));
  async function remove(target: string): Promise<FolderCleanUp['targets'][0]> {
    try {
      if (!(await files.exists(target))) return { path: target, status: 'missing' };
      await files.remove(target);
      return { path: target, status: 'deleted' };
    } catch (error) {
      return { path: target, status: 'failed', error: messageOf(error) };
    }
  }
  const targets = await Promise.all(wanted.map(remove));
  return { code: targets.some(({ status }) => status === 'failed') ? 1 : 0, requestedPath: folder, targets };
}

/**
 * The folders to delete for one device. It has one for data and one for logs, each in the folder of its server; since
 * nobody knows which server that was, the folders of both count.
 */
export function getVirtualDeviceCleanupPaths(
  prefix: string,
  requested: string,
  path: PathRules = systemPath,
): string[] {
  const { folder } = normalizeRequestedPath(prefix, requested, path);
  const sn = path.basename(folder);
  const server = path.dirname(folder);
  const storage = path.dirname(server);
  const isServer = (name: string) => SERVER_TYPES.includes(path.basename(name).toLowerCase());
  const isStorage = (name: string) => STORAGE_TYPES.includes(path.basename(name).toLowerCase());

  if (isServer(folder) && isStorage(server)) return [];
  if (['', '.', '..'].includes(sn) || !isServer(server) || !isStorage(storage)) return [folder];
  const root = path.dirname(storage);
  return STORAGE_TYPES.flatMap((kind) => SERVER_TYPES.map((name) => path.join(root, kind, name, sn)));
}

/** Whether a request has the form that pages send: <root>/<data or log>/<server folder>/<serial number>. */
export function isVirtualDeviceFolder(prefix: string, requested: string, path: PathRules = systemPath): boolean {
  const inner = requested.replace(/[\\/]+/g, path.sep);
  const absolute = path.isAbsolute(inner) ? path.normalize(inner) : path.join(prefix, inner);
  const way = path.relative(path.normalize(prefix), absolute);
  const [sn = '', server = '', storage = '', ...root] = way.split(path.sep).reverse();
  return (
    !path.isAbsolute(way) &&
    root.length > 0 &&
    !root.includes('..') &&
    /^[\w-]{1,128}$/.test(sn) &&
    SERVER_TYPES.includes(server.toLowerCase()) &&
    STORAGE_TYPES.includes(storage.toLowerCase())
  );
}

function normalizeRequestedPath(prefix: string, requested: string, path: PathRules) {
  const base = path.normalize(prefix);
  const isInside = (folder: string) => {
    const way = path.relative(base, folder);
    return way !== '' && way !== '..' && !way.startsWith(`..${path.sep}`) && !path.isAbsolute(way);
  };
  const folder = path.normalize(requested.replace(/[\\/]+/g, path.sep));
  if (path.isAbsolute(folder) && isInside(folder)) return { folder, isInside: true };
  const joined = path.join(base, folder);
  return { folder: joined, isInside: isInside(joined) };
}

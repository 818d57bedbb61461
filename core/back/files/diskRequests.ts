import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { networkInterfaces } from 'node:os';
import { basename, extname, join, resolve } from 'node:path';
import { getAppTempRoot, getAppTempSubdir, getSystemTempDir } from '../../../utils/cleanStaleTempFiles';
import { waitForServersToEnd } from '../../../utils/virtualDeviceProcesses';
import { EncryptionAndDecryption } from '../../encryptionAndDecryption';
import { appLog, messageOf, warnOf } from '../../log';
import { getRuntimeArgv } from '../../production';
import { getStore } from '../../store';
import { isThere } from '../../tool/isThere';
import { copyWhole } from '../../tool/writeWhole';
import { deleteVirtualDeviceFolders, isVirtualDeviceFolder } from '../../virtualDeviceStorage';
import { ShellCode } from '../shellResult';
import { createChangeLog, createDisks, executePS, listSimulatedDisks } from './disks';
import type { FileHost } from './fileHost';
import type { FileRequests, FolderCleanUp, UDiskEntry } from './fileRequests';
import { toLocalPath } from './localPath';

/** The folder of log files, where the configuration names no brand. */
export const SOFTWARE_NAME = 'vesko';
const CONFIG_EXTENSIONS = ['.companionconfig'];

type DiskRequests = Pick<
  FileRequests,
  'getNetworkInfo' | 'getUDiskPathName' | 'deleteFolderRecursive' | 'copyFileToUDisk'
>;

/** The requests about removable disks and folders of this machine. */
export function createDiskRequests(host: FileHost) {
  const disks = createDisks(executePS);
  /** The disks as the operator last saw them. Pages may see the pictures on these. */
  let listed: UDiskEntry[] = [];
  const logListed = createChangeLog('[获取u盘列表]');

  const requests: DiskRequests = {
    async getUDiskPathName() {
      // A look that fails rejects, because an empty list would say that every disk was pulled out.
      listed =
        process.platform === 'win32'
          ? await disks.listRemovable()
          : await listSimulatedDisks(join(host.platform.getPath('appData'), 'vesko-simulator', 'disks'));
      logListed(listed);
      return { code: 0, data: listed };
    },

    /** Gives the hardware address of this computer. The last one counts that belongs to no virtual switch. */
    async getNetworkInfo() {
      const addresses = Object.entries(networkInterfaces()).flatMap(([name, entries = []]) =>
        name.includes('vEthernet') ? [] : entries,
      );
      const mac = addresses.findLast(({ family, internal }) => family === 'IPv4' && !internal)?.mac ?? '';
      return { code: 0, data: { mac } };
    },

    async copyFileToUDisk({ srcPath, destPath, plugInExportFileName = '' }) {
      const source = resolve(toLocalPath(srcPath));
      const isOurs = source === resolve(getAppTempSubdir('plugIn')) && getAppTempRoot() !== getSystemTempDir();
      if (!isOurs) {
        appLog.warn('[copyFileToUDisk] refused:', srcPath);
        throw new Error('Only the exported buttons can be copied.');
      }
      const target = toLocalPath(destPath);
      appLog.info('文件复制', source, target, plugInExportFileName);
      // The download may still be on its way. An export that is not complete must not be reported as copied.
      if (plugInExportFileName && !(await isThere(join(source, basename(plugInExportFileName))))) {
        throw new Error(`${basename(plugInExportFileName)} is not there yet.`);
      }
      await copyStaticFile(source, target, CONFIG_EXTENSIONS);
      // This is awaited, because the next export goes into the same folder.
      await rm(source, { recursive: true, force: true }).catch(warnOf('[copyFileToUDisk]'));
    },

    async deleteFolderRecursive(path) {
      try {
        // A server that is still saving would write its folders anew, or keep Windows from deleting them.
        await waitForServersToEnd(host.clock, path.split(/[\\/]/).at(-1));
        return await cleanUp(path);
      } catch (error) {
        appLog.error(`[虚拟设备目录清理] 异常, requestedPath=${path}, error=${(error as Error).stack ?? error}`);
        return { code: 1, requestedPath: path, targets: [], error: messageOf(error) };
      }
    },
  };

  return {
    ...requests,
    initializeSystemDisks: disks.initializeSystemDisks,
    refreshSystemDisksCache: disks.refreshSystemDisksCache,
    saveUint8ArrayFile,
    getListedDisks: () => listed,
  };
}

async function copyStaticFile(source: string, target: string, extensions: string[]): Promise<void> {
  try {
    await copyContent(source, target, (name) => extensions.includes(extname(name)));
  } catch (error) {
    appLog.error('文件夹复制出错：', error);
    await copyContent(source, target);
  }
}

/** Copies what lies in a folder. An older file stays whole when the disk is full or pulled out. */
async function copyContent(source: string, target: string, isWanted = (_name: string) => true): Promise<void> {
  if (!(await isThere(target))) await mkdir(target, { recursive: true });
  for (const entry of await readdir(source, { withFileTypes: true })) {
    if (!isWanted(entry.name)) continue;
    const [from, to] = [join(source, entry.name), join(target, entry.name)];
    await (entry.isDirectory() ? copyContent(from, to) : copyWhole(from, to));
  }
}

async function cleanUp(path: string): Promise<FolderCleanUp> {
  const prefix = getStore().get('dataPath') ?? '';
  appLog.info(`[虚拟设备目录清理] 开始, requestedPath=${path}, dataPathPrefix=${prefix}`);
  if (!prefix || !isVirtualDeviceFolder(prefix, path)) return { code: 1, requestedPath: path, targets: [] };

  const result = await deleteVirtualDeviceFolders(prefix, path);
  const count = { deleted: 0, missing: 0, failed: 0 };
  for (const target of result.targets) {
    count[target.status]++;
    if (target.status === 'deleted') appLog.info(`[虚拟设备目录清理] 删除成功, path=${target.path}`);
    if (target.status === 'missing') appLog.info(`[虚拟设备目录清理] 目录不存在，跳过, path=${target.path}`);
    if (target.status === 'failed') {
      appLog.error(`[虚拟设备目录清理] 删除失败, path=${target.path}, error=${target.error}`);
    }
  }
  const { code, requestedPath } = result;
  const counts = `deleted=${count.deleted}, missing=${count.missing}, failed=${count.failed}`;
  appLog[code === 0 ? 'info' : 'error'](
    `[虚拟设备目录清理] 完成, code=${code}, requestedPath=${requestedPath}, ${counts}`,
  );
  return result;
}

/** Writes a recorded stream beside the log files, for examination. */
async function saveUint8ArrayFile({ uint8ArrayData }: { uint8ArrayData?: unknown } = {}) {
  if (!Array.isArray(uint8ArrayData)) return { code: ShellCode.unreadable, message: '数据无效', data: {} };
  try {
    const brand = EncryptionAndDecryption.getInstance().getDecryptConfig().app?.brand ?? SOFTWARE_NAME;
    const filePath = join(getStore().get('dataPath') ?? '', brand, 'log', getRuntimeArgv() ?? '', 'test.flv');
    const bytes = Uint8Array.from(uint8ArrayData);
    await writeFile(filePath, bytes);
    appLog.info(`测试文件保存成功: ${filePath}`);
    return { code: ShellCode.success, message: '文件保存成功', data: { filePath, fileSize: bytes.length } };
  } catch (error) {
    appLog.error(`测试文件保存失败: ${messageOf(error)}`);
    return { code: ShellCode.badArgument, message: '文件保存失败', data: { error: messageOf(error) } };
  }
}

/*
 * Checks packages chosen for an upgrade and tells the page what they contain. Each request takes
 * one path from the page or a dialog, runs its check inside a try block, and turns a failure into
 * an answer with a code. Firmware and plug-ins are judged by the verifier, while an update of the
 * console is unpacked into a temp folder and judged by what lies there. That folder is shared by
 * successive updates, so the paths from one answer hold only until the next update is unpacked.
 */
import { mkdir, readdir, readFile, rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { getAppTempRoot, getAppTempSubdir, getSystemTempDir } from '../../../utils/cleanStaleTempFiles';
import { appLog } from '../../log';
import { verifyPlugInUpgradeFile, verifyUpgradeFile, verifyUpgradeFileInWorker } from '../../verifyUpgradeFile';
import { ShellMessage } from '../bridgeProtocol';
import { sendToPage } from '../pageMessages';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, type FileHost } from './fileHost';
import type { FileRequests } from './fileRequests';
import { toLocalPath } from './localPath';
import { toLog } from './toLog';
import { TooLargeArchive, unpack } from './unpack';

type PackageRequests = Pick<FileRequests, 'upgrade' | 'plugInUpgrade' | 'handleUpdate' | 'verifyPlugInUpgradeFile'>;

const unreadable = () => ({ code: ShellCode.unreadable, message: '文件无法解析!', data: {} }) as const;
const invalid = (message: string) => ({ code: ShellCode.invalidContent, message, data: {} }) as const;

/** The requests about firmware, plug-ins and updates of the console itself. */
export function createPackageRequests(host: FileHost): PackageRequests {
  return {
    async upgrade({ filePath, isRead, ...options } = {}) {
      appLog.info('(选择升级文件校验)：选择升级文件校验参数', toLog({ filePath, ...options }));
      // The options of the page are spread last, so filters sent by the page replace the default
      // one.
      const ask = () => askForFiles(host, { filters: [{ name: 'Package', extensions: ['img'] }], ...options });
      const [packPath] = filePath ? [toLocalPath(filePath)] : await ask();
      if (!packPath) return cancelledResult();
      sendToPage(host.getMainWindow(), ShellMessage.upgradeFileLoading, { open: true });
      try {
        const worker = host.getWorker?.();
        // The check runs in the worker when the host offers one, and through the direct call
        // otherwise; both give the same two fields.
        const check = worker ? verifyUpgradeFileInWorker(packPath, worker) : verifyUpgradeFile(packPath);
        const { isLegal, confData } = await check;
        if (!isLegal || !confData) return invalid('请检查升级包是否完整!');
        // The bytes are loaded and sent along only on request; otherwise the page gets just the
        // path and the configuration.
        const file = isRead ? { file: await readFile(packPath) } : {};
        return { code: 0, message: '升级包解析成功!', data: { packPath, packInfo: confData, ...file } };
      } catch (error) {
        appLog.warn('(选择升级文件校验)', toLog({ error }));
        return unreadable();
      }
    },

    async plugInUpgrade(options) {
      appLog.info('(选择升级文件校验)：选择升级文件校验参数', toLog(options));
      const [packPath] = await askForFiles(host, { filters: [{ name: '', extensions: ['vplg'] }], ...options });
      if (!packPath) return cancelledResult();
      try {
        const check = await verifyPlugInUpgradeFile(undefined, packPath);
        // The result of a failed check may come without `config`, hence the test before it is
        // logged.
        appLog.info('[插件]isLegal', check.isLegal, 'config' in check ? toLog(check.config) : '');
        if (!check.isLegal) return invalid('请检查升级包是否完整');
        const { file, fileName, config } = check;
        return { code: 0, message: '升级包解析成功!', data: { packPath, config, file, fileName } };
      } catch (error) {
        appLog.warn('[插件]', toLog({ error }));
        return unreadable();
      }
    },

    verifyPlugInUpgradeFile: (path) => verifyPlugInUpgradeFile(undefined, toLocalPath(path)),

    async handleUpdate({ filePath, ...options } = {}) {
      appLog.info('(控台升级包选择)：控台升级包选择参数', toLog({ filePath, ...options }));
      const [path] = filePath ? [toLocalPath(filePath)] : await askForFiles(host, options);
      if (!path) return cancelledResult();
      try {
        const entries = await unpackUpdate(path);
        // Exactly two entries may lie on top, one of each kind: `a.zip` with `b.exe` passes,
        // whereas two archives, or a third file beside the pair, are refused. The endings are
        // compared in lower case only.
        const hardware = entries.findLast((entry) => entry.endsWith('.zip'));
        const software = entries.findLast((entry) => entry.endsWith('.exe'));
        if (entries.length !== 2 || !hardware || !software) return invalid('文件内容不合法');
        return { code: 0, message: '读取成功', data: { path, hardware, software } };
      } catch (error) {
        appLog.warn('(控台升级包选择)', toLog({ error }));
        // `unpackUpdate` rethrows the error unchanged, which is what makes this distinction
        // possible.
        if (error instanceof TooLargeArchive) return { code: ShellCode.tooLarge, message: '文件过大', data: {} };
        return unreadable();
      }
    },
  };
}

/** The files stay for the page until the next update is chosen. Gives the paths of what lies on top. */
async function unpackUpdate(path: string): Promise<string[]> {
  const folder = resolve(getAppTempSubdir('upgrade'));
  // The folder is emptied first, which nobody may do to the temp folder that all programs share.
  if (getAppTempRoot() === getSystemTempDir()) throw new Error('The application has no temp folder of its own.');
  appLog.info(`(控台升级包选择)：解压目标目录 ${folder}, zip=${path}`);
  // Remains of an earlier update would be listed beside the new files and break the count of two
  // in `handleUpdate`. With `force`, a folder that does not exist yet is no error.
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  try {
    await unpack(path, folder);
  } catch (error) {
    // Half a package is of no use, and may have filled the disk.
    await rm(folder, { recursive: true, force: true });
    throw error;
  }
  // Only the top level is listed, so a folder in the package counts as one entry.
  return (await readdir(folder)).map((name) => join(folder, name));
}

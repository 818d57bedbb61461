/*
 * Imports pictures for the page, exports gallery pictures from a device, and reports how much
 * space the smart screen's pictures take. An export may take two calls: the first only settles the
 * target, and `savePictureFile` then fetches and writes. Each running save is kept in a map with
 * its abort controller, through which a cancel reaches the requests in progress. One picture is
 * written as it is, and several go into a ZIP archive. An import looks at the first bytes of all
 * files before it reads any in full.
 */
import { open, readFile } from 'node:fs/promises';
import { basename, dirname, resolve } from 'node:path';
import type { Readable } from 'node:stream';
import { ZipFile } from 'yazl';
import { appLog } from '../../log';
import { calculateDirImageTotalSize } from '../../tool/folderContents';
import { isThere } from '../../tool/isThere';
import { writeWhole } from '../../tool/writeWhole';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, askForTarget, type FileHost } from './fileHost';
import type { FileRequests, PictureExportData, PictureExportItem } from './fileRequests';
import { createNameGiver, toFileName } from './freeName';
import { MOST_IMPORT_BYTES, readForPage } from './importedFile';
import { toLocalPath } from './localPath';
import { fetchFile, serviceAddress } from './serviceFiles';
import { DORAZI_STATIC_STORAGE_TOTAL_BYTES, getRuntimeTomlPath } from './smartScreenFolders';
import { toLog } from './toLog';

type PictureRequests = Pick<
  FileRequests,
  | 'handleGalleryImport'
  | 'handleGalleryExport'
  | 'savePictureFile'
  | 'handleGalleryExportCancel'
  | 'getSmartScreenStaticPictureStorageUsage'
>;

/**
 * The keys are the first two bytes in lowercase hex, the form in which `toString('hex')` writes
 * them.
 */
const SIGNATURES = new Map([
  ['8950', 'image/png'],
  ['ffd8', 'image/jpeg'],
  ['424d', 'image/bmp'],
]);

/** The type of a picture, judged by its first bytes, since the name of a file may say something else. */
export const getPictureType = (head: Buffer) => SIGNATURES.get(head.toString('hex', 0, 2));
export const isImageFile = (head: Buffer) => getPictureType(head) !== undefined;

/** The requests about the pictures of a device's gallery and of the smart screen. */
export function createPictureRequests(host: FileHost): PictureRequests {
  /** The running exports, with their targets. A cancel stops none that starts later. */
  const exports = new Map<AbortController, string>();

  const savePictureFile: FileRequests['savePictureFile'] = async ({ exportPath, exportData }) => {
    const controller = new AbortController();
    const target = toLocalPath(exportPath);
    // Registered before the first await, so a cancel that arrives while the first request is under
    // way already finds this export.
    exports.set(controller, target);
    try {
      const { pictureList } = exportData;
      // Both awaits matter: with a bare promise the finally block would run at once and remove the
      // controller while the export is still going on. An empty list takes the archive branch,
      // where it fails for want of a picture.
      return pictureList.length === 1 && pictureList[0]
        ? await saveOne(target, exportData, pictureList[0], controller.signal)
        : await saveArchive(target, exportData, controller.signal);
    } finally {
      exports.delete(controller);
    }
  };

  return {
    async handleGalleryImport(options = {}) {
      appLog.info('(图库导入)：图库导入参数', toLog(options));
      const { path, filters, buttonLabel, properties = ['openFile', 'multiSelections'] } = options;
      const filePaths = path?.length
        ? path.map(toLocalPath)
        : await askForFiles(host, { filters, buttonLabel, properties });
      return filePaths.length > 0 ? importPictures(filePaths) : cancelledResult();
    },

    async handleGalleryExport({ filters, buttonLabel, exportData }) {
      const { pictureList, path } = exportData;
      // A path sent by the page skips the dialog and saves right away.
      if (path) return savePictureFile({ exportPath: path, exportData });
      const defaultPath = pictureList.length > 1 ? 'image.zip' : pictureFileName(pictureList[0]);
      const filePath = await askForTarget(host, { filters, buttonLabel, defaultPath });
      if (!filePath) return cancelledResult();
      // Nothing has been written at this point. The answer returns the target with the export
      // data, which are the two arguments that `savePictureFile` takes.
      return { code: ShellCode.targetChosen, message: '用户按下确认键', data: { filePath, exportData } };
    },

    savePictureFile,

    async handleGalleryExportCancel(exportPath) {
      // The path is converted as it was when the export was registered, or the two would not
      // compare equal. Without a path, all running exports are aborted.
      const doomed = exportPath && toLocalPath(exportPath);
      for (const [controller, target] of exports) if (!doomed || target === doomed) controller.abort();
    },

    async getSmartScreenStaticPictureStorageUsage() {
      try {
        const picturePath = await getSmartScreenStaticPictureDir();
        // A folder that does not exist counts as 0 bytes used, not as a failure.
        const usedCapacityBytes = (await isThere(picturePath)) ? await calculateDirImageTotalSize(picturePath) : 0;
        // Serves the log only, while the page gets the exact bytes: 1,572,864 bytes are logged as
        // 1.50.
        const megabytes = (usedCapacityBytes / 1024 ** 2).toFixed(2);
        appLog.info(`(智慧屏静态图)：目录=${picturePath}，图片已用=${megabytes}MB（${usedCapacityBytes}字节）`);
        return {
          code: 0,
          data: { usedCapacityBytes, totalCapacityBytes: DORAZI_STATIC_STORAGE_TOTAL_BYTES, picturePath },
        };
      } catch (error) {
        appLog.error('(智慧屏静态图)：获取存储占用失败 ', toLog({ error }));
        return { code: ShellCode.unreadable, message: '获取存储占用失败', data: {} };
      }
    },
  };
}

async function importPictures(filePaths: string[]): ReturnType<FileRequests['handleGalleryImport']> {
  const invalid = (data: object) => ({ code: ShellCode.invalidFile, message: '文件不合法!', data }) as const;
  try {
    const invalidFileNames: string[] = [];
    let total = 0;
    for (const path of filePaths) {
      const { size, head } = await readHead(path);
      total += size;
      // The loop goes on after a wrong file, so the page learns all the offending names at once.
      if (!isImageFile(head)) invalidFileNames.push(basename(path));
    }
    if (invalidFileNames.length > 0) return invalid({ invalidFileNames, filePaths });
    if (total > MOST_IMPORT_BYTES) return { code: ShellCode.badArgument, message: '文件大小超过限制', data: {} };

    const failureLine = '(图库导入):图库导入文件读取失败，读取的文件路径是';
    const data = [];
    // The files are read one at a time, and only after both tests have passed for the whole
    // selection.
    for (const path of filePaths) data.push(await readForPage(path, failureLine));
    return { code: 0, data };
  } catch (error) {
    appLog.warn('(图库导入)', toLog({ error }));
    return invalid({});
  }
}

export async function readHead(path: string): Promise<{ size: number; head: Buffer }> {
  const file = await open(path);
  try {
    // Four bytes are asked for, but only those really read are kept. An empty file thus gives an
    // empty head, which matches no signature and counts as no picture.
    const { buffer, bytesRead } = await file.read(Buffer.alloc(4), 0, 4, 0);
    return { size: (await file.stat()).size, head: buffer.subarray(0, bytesRead) };
  } finally {
    await file.close();
  }
}

/**
 * The ending is fixed and does not depend on the type of the picture: a name `a` is offered as
 * `a.bmp`. Without an item, `image` takes the place of the name.
 */
const pictureFileName = (item: PictureExportItem | undefined) => `${toFileName(item?.fileName ?? 'image')}.bmp`;

function requestPicture(
  { connectUrl, token }: PictureExportData,
  { pictureId, pictureType, type }: PictureExportItem,
  signal: AbortSignal,
): Promise<Buffer> {
  const query = `?pictureId=${pictureId}&pictureType=${pictureType}&type=${type}`;
  const address = serviceAddress(connectUrl, `/vesko/v1/picture/export${query}`);
  // The signal comes from the controller of the export, so a cancel ends the request itself and
  // not just the wait for it.
  return fetchFile(address, { headers: { Authorization: token }, signal });
}

async function saveOne(
  target: string,
  exportData: PictureExportData,
  item: PictureExportItem,
  signal: AbortSignal,
): ReturnType<FileRequests['savePictureFile']> {
  try {
    appLog.info('(图库导出)请求图片数据参数', toLog({ exportPath: target, exportData }));
    // The request runs inside the callback, so its failure passes through `writeWhole` and ends in
    // the answer below.
    await writeWhole(target, () => requestPicture(exportData, item, signal));
    return { code: 0, message: '图片导出成功', data: { missingFileNames: [] } };
  } catch (error) {
    appLog.error('(图库导出)', toLog({ error }));
    return { code: ShellCode.invalidContent, message: '图片导出失败' };
  }
}

async function saveArchive(
  target: string,
  exportData: PictureExportData,
  signal: AbortSignal,
): ReturnType<FileRequests['savePictureFile']> {
  appLog.info('(图库导出)导出地址', target);
  const missingFileNames: string[] = [];

  async function makeArchive(): Promise<AsyncIterable<Uint8Array>> {
    const archive = new ZipFile();
    // One giver serves the whole archive, as two pictures of the gallery may bear the same name.
    const giveName = createNameGiver();
    for (const item of exportData.pictureList) {
      try {
        const bytes = await requestPicture(exportData, item, signal);
        archive.addBuffer(bytes, giveName(pictureFileName(item)), { compressionLevel: 9 });
        appLog.info('(图库导出成功)请求图片数据参数', toLog(item));
      } catch {
        // A failed picture does not stop the others. Its name goes into the list that the page
        // receives with the success answer: with 3 pictures and 1 failure, the archive holds 2 and
        // the list 1.
        missingFileNames.push(item.fileName);
        appLog.error('(图库导出)请求图片数据时出错', toLog(item));
      }
    }
    // If as many are missing as were asked for, the archive would have no content. This also holds
    // for an empty list, where 0 equals 0, and the throw below turns it into a failure.
    const isEmpty = missingFileNames.length === exportData.pictureList.length;
    if (isEmpty && !signal.aborted) throw new Error('The device returned no image.');
    // Must follow the last `addBuffer`, since the output stream does not finish before the archive
    // is told that no more entries come.
    archive.end();
    return archive.outputStream as Readable;
  }
  try {
    await writeWhole(target, makeArchive);
    appLog.info('ZIP文件创建成功');
    return { code: 0, message: '创建ZIP文件成功!', data: { missingFileNames } };
  } catch (error) {
    appLog.error('创建ZIP文件时发生错误', toLog({ error }));
    return { code: ShellCode.unreadable, message: '创建ZIP文件时发生错误' };
  }
}

/** The device service says in its own settings where it keeps the pictures. */
async function getSmartScreenStaticPictureDir(): Promise<string> {
  const path = getRuntimeTomlPath();
  let value = '';
  try {
    if (await isThere(path)) {
      // Takes the text between the quotes, whatever the case of the key and with or without blanks
      // around the equals sign.
      value = /SmartScreenStaticPicturePath\s*=\s*"([^"]+)"/i.exec(await readFile(path, 'utf8'))?.[1] ?? '';
    }
  } catch (error) {
    appLog.error('(智慧屏静态图)：读取 runtime.toml 失败 ', toLog({ error }));
  }
  return resolveVexhubRelativePath(path, toLocalPath(value));
}

/**
 * Relative values start two levels above the settings file: for `/srv/conf/runtime.toml` the value
 * `pics` gives `/srv/pics`. An absolute value replaces that base altogether.
 */
const resolveVexhubRelativePath = (tomlPath: string, value: string) => resolve(dirname(dirname(tomlPath)), value);

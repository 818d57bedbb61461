/*
 * Downloads key configurations into a folder, and checks local ones before their bytes go to the
 * page. An export settles the folder first and then fetches its addresses one after another, under
 * names given out for that export alone. An import gets its paths from the page or a dialog,
 * validates them in order, and reads them for the page only when all have passed. The dialog
 * helper returns either a list of paths or a finished answer, so callers must test for an array
 * before they go on.
 */
import { readFile, stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Clock } from '../../../platform/clock';
import type { PlatformWindow } from '../../../platform/index';
import { isServiceCommand } from '../../../utils/deviceServiceEndpoint';
import { appLog, messageOf } from '../../log';
import { writeWhole } from '../../tool/writeWhole';
import { generateHash } from '../../verifyUpgradeFile';
import { cancelledResult, ShellCode } from '../shellResult';
import { type FileHost, findFocusedWindow } from './fileHost';
import type { Answer, FileRequests, KeyConfigDownload, KeyConfigRules } from './fileRequests';
import { createNameGiver, toFileName } from './freeName';
import { MOST_IMPORT_BYTES, readForPage } from './importedFile';
import { toLocalPath } from './localPath';
import { fetchFile, withinLimit } from './serviceFiles';
import { toLog } from './toLog';

// A file of a key configuration begins with the MD5 of all that follows. Then come the model (u16, little-endian), the
// length of the configuration, and the configuration.
const MODEL_AT = 16;
/**
 * The digest takes 16 bytes and the model 2, which leaves 4 more. A shorter file is refused before
 * it is read, so reading the model at offset 16 cannot run past the end.
 */
const LEAST_BYTES = 22;
const MOST_BYTES = 1024 * 1024;

const reasonOf = (error: unknown) => messageOf(error) || '未知错误';

/** The requests that move the key configurations of desks between the disk and the device service. */
export function createKeyConfigRequests(
  host: FileHost,
): Pick<FileRequests, 'handleCustomKeyImport' | 'handleCustomKeyExport'> {
  /** Opens a dialog over a window of the console. Gives the chosen paths, or the answer when that did not work. */
  async function ask(
    what: '文件保存对话框' | '文件对话框',
    line: string,
    options: Parameters<typeof host.platform.dialogs.showOpenDialog>[0],
  ): Promise<string[] | Answer<never>> {
    // The focused window comes first, then the first window of the platform. Without either, no
    // dialog is opened and the caller gets an answer instead of paths.
    const parent: PlatformWindow | undefined = (await findFocusedWindow(host)) ?? host.platform.getAllWindows()[0];
    if (!parent) {
      return { code: ShellCode.noWindowOrNameTaken, message: `无法打开${what}：没有可用的窗口`, data: {} };
    }
    try {
      const paths = await host.platform.dialogs.showOpenDialog(options, parent);
      // Turning an empty choice into an answer here means that an array returned from this
      // function holds at least one path.
      return paths.length > 0 ? paths : cancelledResult();
    } catch (error) {
      appLog.error(`${line}：打开${what}失败`, toLog(reasonOf(error)));
      return { code: ShellCode.dialogFailedOrNoSpace, message: `打开${what}失败：${reasonOf(error)}`, data: {} };
    }
  }

  // An empty `connectUrl` counts as missing too, and is replaced by the address of the host's own
  // service.
  const withAddress = ({ resPath, connectUrl }: KeyConfigDownload) => ({
    resPath,
    connectUrl: connectUrl || host.service.https,
  });

  return {
    async handleCustomKeyExport({ filePath, importData, buttonLabel }) {
      if (filePath) return saveCustomKeyFile(toLocalPath(filePath), withAddress(importData), host.clock);
      const options = { properties: ['openDirectory'], buttonLabel: buttonLabel || '选择目录' };
      const chosen = await ask('文件保存对话框', '(控台配置文件导出)', options);
      // `ask` never returns an empty array, so the empty fallback only satisfies the type checker.
      // A result that is no array is already the answer for the page.
      return Array.isArray(chosen) ? saveCustomKeyFile(chosen[0] ?? '', withAddress(importData), host.clock) : chosen;
    },

    async handleCustomKeyImport({ filters, buttonLabel, path, properties, importData = {} }) {
      appLog.info('(控台配置文件导入)：控台配置文件导入参数', toLog({ filters, path, properties, importData }));
      const options = {
        buttonLabel,
        filters: filters ?? [{ name: '控台配置文件', extensions: [] }],
        properties: properties ?? ['openFile', 'multiSelections'],
      };
      // An empty list of paths opens the dialog just as a missing one does.
      const chosen = path?.length ? path.map(toLocalPath) : await ask('文件对话框', '(控台配置文件导入)', options);
      if (!Array.isArray(chosen)) return chosen;
      try {
        // The await is needed inside the try block: returning the bare promise would let a
        // rejection slip past the catch below.
        return await importConfigs(chosen, importData);
      } catch (error) {
        appLog.error('(控台配置文件导入)：控台配置文件导入失败', toLog(reasonOf(error)));
        return { code: ShellCode.invalidFile, message: '文件不合法!', data: {} };
      }
    },
  };
}

async function saveCustomKeyFile(
  folder: string,
  { resPath, connectUrl = '' }: KeyConfigDownload,
  clock: Clock,
): Promise<Answer<{ fileName: string }>> {
  appLog.info('(控台配置文件导出)：控台配置文件导出接口信息', toLog({ resPath, connectUrl }));
  // A single text becomes a list of one, and anything that is neither a list nor a non-empty text
  // becomes an empty list, which the test below refuses.
  const entries = Array.isArray(resPath) ? resPath : typeof resPath === 'string' && resPath ? [resPath] : [];
  const addresses = entries.map((entry) => (typeof entry === 'string' ? entry : entry.url));
  // Without any address nothing would be written, which must not be reported as a success.
  if (!addresses.some(Boolean)) return { code: ShellCode.badArgument, message: 'importData.path 为空或格式不正确' };

  const names: string[] = [];
  // Made once, outside the loop, so that it spans all files of this export. One made for each file
  // could not know the names given before.
  const giveName = createNameGiver();
  try {
    for (const [index, named] of addresses.entries()) {
      // Empty entries are skipped but keep their place in the numbering: in a list whose first
      // entry is empty, the next one is logged as 2 and falls back to `file-2`.
      if (!named) continue;
      const isAbsolute = /^https?:\/\//.test(named);
      // Exactly one slash is ensured before a relative entry: `res/a` and `/res/a` both become the
      // service address followed by `/res/a`.
      const address = isAbsolute ? named : `${connectUrl}${named.startsWith('/') ? '' : '/'}${named}`;
      appLog.info(`(控台配置文件导出)：下载文件 ${index + 1}/${entries.length}，URL：${address}`);
      // Tested on the finished address, so that relative and absolute entries are covered alike.
      // The throw ends the whole export, not just this entry.
      if (isServiceCommand(address)) throw new Error('The console offers no file.');
      const name = giveName(nameOfAddress(address) || `file-${index + 1}.Orlan Mini Profile`);
      // Each file is complete before the next one is requested. When a later one fails, those
      // already written stay in the folder.
      await writeWhole(join(folder, name), () => withinLimit(clock, (signal) => fetchFile(address, { signal })));
      names.push(name);
    }
  } catch (error) {
    appLog.error('(控台配置文件导出)：控台配置文件导出失败 - ', toLog({ error }));
    return { code: ShellCode.invalidContent, message: `控台配置文件写入失败：${reasonOf(error)}` };
  }
  appLog.info('(控台配置文件导出)：控台配置文件导出的文件名称是：', toLog(names));
  const count = names.length === 1 ? '' : `，共${names.length}个文件`;
  return { code: 0, fileName: names.join(', '), message: `控台配置文件写入成功${count}` };
}

/** The name at the end of an address. What was encoded in it may hold slashes, which must not lead to other folders. */
function nameOfAddress(address: string): string {
  const lastOf = (path: string) => path.split(/[\\/]/).at(-1) ?? '';
  try {
    // The path is cut before decoding and again after it: `x/a%2Fb` gives `a%2Fb`, then `a/b`,
    // then `b`. A malformed percent sequence makes the decoding throw, and the empty result lets
    // the caller use its numbered name.
    return toFileName(lastOf(decodeURIComponent(URL.canParse(address) ? lastOf(new URL(address).pathname) : address)));
  } catch {
    return '';
  }
}

async function importConfigs(
  paths: string[],
  rules: KeyConfigRules,
): ReturnType<FileRequests['handleCustomKeyImport']> {
  // Windows takes the two cases of a letter for the same.
  const extensionOf = (path: string) => extname(path).toLowerCase();
  // The extension of the first file is the measure for the rest, which matters when the page sets
  // no rule of its own.
  const [first = ''] = paths.map(extensionOf);
  const exetName = rules.exetName?.toLowerCase();
  let total = 0;
  for (const path of paths) {
    // `extname` keeps the dot, so `exetName` must carry it as well: `.ABC` accepts `desk.abc`,
    // while `ABC` would match nothing. An empty rule is skipped.
    if (exetName && extensionOf(path) !== exetName)
      return { code: ShellCode.wrongExtension, message: '文件后缀不匹配' };
    if (extensionOf(path) !== first) return { code: ShellCode.wrongExtension, message: '文件后缀不一致' };
    // The first file that fails decides the answer for the whole import; the files after it are
    // not examined.
    const verdict = await validateCustomKeyConfigFile(path, rules);
    if (verdict.code !== 0) return verdict;
    total += (await stat(path)).size;
  }
  if (total > MOST_IMPORT_BYTES) return { code: ShellCode.badArgument, message: '文件总大小超过限制', data: {} };

  const failureLine = '(控台配置文件导入):控台配置文件导入文件读取失败，读取的文件路径是';
  // The order of the results follows the order of the paths, whichever read finishes first.
  return { code: 0, data: await Promise.all(paths.map((path) => readForPage(path, failureLine))) };
}

/** Tests the size, the digest and the device model of one configuration file. */
export async function validateCustomKeyConfigFile(
  filePath: string,
  { deviceMode }: KeyConfigRules = {},
): Promise<Answer<{ data: { filePath: string; fileName: string; deviceMode: number } }>> {
  const fileName = basename(filePath);
  try {
    // The size is asked for before the content is read, so a file over the limit is never loaded
    // into memory.
    const fileSize = (await stat(filePath)).size;
    const data = { filePath, fileName, fileSize };
    if (fileSize > MOST_BYTES) return { code: ShellCode.unreadable, message: `文件过大：${fileName}`, data };
    if (fileSize < LEAST_BYTES) {
      return { code: ShellCode.incompleteFile, message: `文件不完整：${fileName}，文件大小不足22字节`, data };
    }
    const file = await readFile(filePath);
    // The digest covers the model as well as the configuration. The stored 16 bytes are turned
    // into 32 lowercase hex digits, so `generateHash` has to return that same form.
    if (generateHash(file.subarray(MODEL_AT)) !== file.toString('hex', 0, MODEL_AT)) {
      const message = `文件 MD5 校验失败：${fileName}，文件可能已损坏`;
      return { code: ShellCode.wrongDigest, message, data: { filePath, fileName } };
    }
    // The low byte comes first: the bytes 34 12 in hex give 0x1234, which is 4660.
    const model = file.readUInt16LE(MODEL_AT);
    // A `deviceMode` of 0 or undefined turns this test off, and the model found in the file is
    // still reported.
    if (deviceMode && model !== deviceMode) {
      const message = `设备型号不匹配：${fileName}，文件设备型号为 ${model}，当前设备型号为 ${deviceMode}`;
      return { code: ShellCode.wrongModel, message };
    }
    return { code: 0, message: '校验通过', data: { filePath, fileName, deviceMode: model } };
  } catch (error) {
    appLog.error(`(控台配置文件导入)：文件 ${fileName} 检测失败`, toLog(reasonOf(error)));
    const message = `文件检测失败：${fileName}，${reasonOf(error)}`;
    return { code: ShellCode.checkFailedOrNoProgram, message, data: { filePath, fileName } };
  }
}

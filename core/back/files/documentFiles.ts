/*
 * Takes a document into the smart screen in two calls. The first picks and checks a file, then
 * copies a PDF straight to the output folder and anything else to a temporary one. The second
 * takes the names that the first returned, URI-encoded, and either finds the PDF in place or has
 * LibreOffice make it. Nothing is kept in memory between the calls, so the folders and those names
 * are all that links them.
 */
import { access, mkdir, rename, rm, stat } from 'node:fs/promises';
import { basename, join, parse } from 'node:path';
import type { Clock } from '../../../platform/clock';
import { appLog, messageOf } from '../../log';
import { calculateDirTotalSize } from '../../tool/folderContents';
import { validateFileType } from '../../tool/validateFileType';
import { copyWhole } from '../../tool/writeWhole';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, type FileHost } from './fileHost';
import type { DocumentName, FailureCode, FileRequests } from './fileRequests';
import { toLocalPath } from './localPath';
import { runProgram } from './runProgram';
import { type DocumentImportFolders, getVeskoOrTintafluxDir } from './smartScreenFolders';
import { toLog } from './toLog';

/**
 * A file of exactly this size, 52,428,800 bytes, still passes.
 */
export const MAX_FILE_SIZE_BYTES = 50 * 1024 ** 2;
/** The folder of the documents takes no more once it holds more than this. */
export const MAX_FILE_MEMORY = 2 * 1024 ** 3;
const CONVERSION_MS = 120_000;

const failed = (code: FailureCode, message: string) => ({ code, message, data: {} });
/**
 * Any failed access counts as absent, a denied one included.
 */
const exists = (path: string) =>
  access(path).then(
    () => true,
    () => false,
  );
/** What counts of a name when documents are told apart. The disks of the consoles ignore capitals. */
const toComparedName = (name: string) => parse(name).name.toLowerCase();

/** The two steps by which a document becomes a PDF of the smart screen. */
export const createDocumentRequests = (
  host: FileHost,
): Pick<FileRequests, 'handlePdfFileValidate' | 'handlePdfFileImport'> => ({
  // Expected refusals are returned as codes, and nothing is copied until every check has passed.
  // Paths given by the caller replace the dialog, and only the first path is used.
  async handlePdfFileValidate(options) {
    appLog.info('(文件导入)：文件导入参数', toLog(options));
    const { pathList, fileList = [], cfg, filters, buttonLabel } = options;
    const properties = options.properties ?? ['openFile', 'multiSelections'];
    const [path] = pathList?.length
      ? pathList.map(toLocalPath)
      : await askForFiles(host, { filters, buttonLabel, properties });
    if (!path) return cancelledResult();

    // For 'Plan.DOCX' name is 'Plan.DOCX', fileName is 'Plan' and ext is '.DOCX'.
    const { base: name, name: fileName, ext } = parse(path);
    // Scanners write their extension in capitals.
    const fileType = ext.toLowerCase();
    // Extensions are ignored because 'plan.odt' and 'Plan.docx' would both end up as the same PDF.
    if (fileList.some((entry) => toComparedName(entry.name) === toComparedName(name))) {
      return failed(ShellCode.noWindowOrNameTaken, '文件名称已存在');
    }
    if ((await stat(path)).size > MAX_FILE_SIZE_BYTES) return failed(ShellCode.badArgument, '文件大小超过限制!');
    const verdict = await validateFileType(path);
    if (verdict.code !== 0) return failed(verdict.code as FailureCode, verdict.message);

    const { outputDir, outputTempDir } = getVeskoOrTintafluxDir(cfg.runtime);
    // Only the device service of a hardware console makes this folder.
    if (process.platform !== 'win32' && outputDir) await mkdir(outputDir, { recursive: true });
    // Measured before the new file is added, so the folder may end up above the limit by that
    // file.
    if ((await calculateDirTotalSize(outputDir)) > MAX_FILE_MEMORY) {
      return failed(ShellCode.dialogFailedOrNoSpace, '空间大小不足!');
    }
    try {
      await mkdir(outputTempDir, { recursive: true, mode: 0o777 });
      // The extension is written in small letters, so 'SCAN.PDF' is stored as 'SCAN.pdf', the name
      // the second step looks for.
      await copyWhole(path, fileType === '.pdf' ? join(outputDir, `${fileName}.pdf`) : join(outputTempDir, name));
    } catch (error) {
      appLog.error('(文件导入)：文件上传失败', toLog({ error }));
      return failed(ShellCode.invalidContent, '文件上传失败');
    }
    const data = { name, fileName, fileType };
    appLog.info('(文件导入)：文件导入参数', toLog(data));
    return { code: 0, message: '文件验证成功', data };
  },

  async handlePdfFileImport(options) {
    appLog.info('(文件导入)：文件导入参数', toLog(options));
    try {
      // The await is needed: without it a rejection would leave this method past the catch.
      return await importDocument(options, getVeskoOrTintafluxDir(options.cfg.runtime), host.clock);
    } catch (error) {
      appLog.error('(文件导入)：文件导入处理异常：', error);
      return { code: ShellCode.badArgument, message: '文件处理异常', data: { error: messageOf(error) } };
    }
  },
});

async function importDocument(
  encoded: DocumentName,
  { soffice, outputDir, outputTempDir }: DocumentImportFolders,
  clock: Clock,
): ReturnType<FileRequests['handlePdfFileImport']> {
  // basename comes after decoding, because an encoded slash is a separator only then: 'a%2Fb.docx'
  // gives 'b.docx'. A malformed escape throws and is answered by the caller's catch.
  const decode = (text: string) => basename(toLocalPath(decodeURIComponent(text)));
  const [source, name] = [join(outputTempDir, decode(encoded.name)), `${decode(encoded.fileName)}.pdf`];
  const path = join(outputDir, name);
  const data = { name, path, relativePath: `static\\smartscreen\\staticfile\\${name}` };

  if (decode(encoded.fileType) === '.pdf') {
    // With an empty outputDir the path would be relative to the working directory, so it is not
    // looked up.
    if (outputDir && (await exists(path))) return { code: 0, message: '文件导入成功', data };
    appLog.error('(文件导入)：PDF文件不存在：', path);
    return failed(ShellCode.invalidContent, 'PDF文件不存在');
  }
  const noConverter = '文件转换失败，未找到LibreOffice路径';
  if (!soffice) return failed(ShellCode.invalidContent, noConverter);

  // ENOENT from spawn means that no program lies at the configured path. Node puts the program's
  // name after 'spawn' in syscall, hence the prefix test. Other errors go on to the caller.
  const failure = await keepingOlder(path, () => convert(soffice, source, path, outputDir, clock)).catch((error) => {
    if (error?.code !== 'ENOENT' || !error.syscall?.startsWith('spawn')) throw error;
    return noConverter;
  });
  if (failure) return failed(ShellCode.invalidContent, failure);
  // The PDF exists by now, so a leftover source is merely logged. After a failed conversion the
  // source stays in the temporary folder.
  await rm(source).catch((error) => appLog.warn('(文件导入)：删除原始文件失败：', error));
  return { code: 0, message: '文件转换成功', data };
}

/**
 * Moves an older file of the same name out of the way, so that it cannot pass for the result. When there is no result,
 * the older file comes back.
 */
async function keepingOlder(path: string, make: () => Promise<string | undefined>): Promise<string | undefined> {
  const aside = `${path}.older`;
  // A failed rename is taken to mean that there was no older file.
  const hasOlder = await rename(path, aside).then(
    () => true,
    () => false,
  );
  // Stays false when make throws, so the finally block treats an exception like a returned reason.
  let isMade = false;
  try {
    const failure = await make();
    isMade = failure === undefined;
    return failure;
  } finally {
    // An empty or partial result goes first. In the other order this would delete the older file
    // just brought back.
    if (!isMade) await rm(path, { force: true });
    if (hasOlder) await (isMade ? rm(aside, { force: true }) : rename(aside, path));
  }
}

/** Has the converter make a PDF. Gives the reason when there is none afterwards. */
async function convert(soffice: string, source: string, path: string, outputDir: string, clock: Clock) {
  // LibreOffice names its result after the source, so 'Plan.docx' becomes 'Plan.pdf' in outputDir,
  // which is the path checked below.
  const args = ['--headless', '--convert-to', 'pdf', source, '--outdir', outputDir];
  const last = ['--invisible', '--nologo', '--norestore'];
  // The quoted line is for the log alone. The program gets its arguments as a list.
  const line = [`"${soffice}"`, ...args.slice(0, 3), `"${source}"`, '--outdir', `"${outputDir}"`, ...last].join(' ');
  appLog.info('(文件导入)：执行转换命令：', line);
  await runProgram(soffice, [...args, ...last], CONVERSION_MS, clock);

  // Since any older file was moved aside, a file found here comes from this run.
  if (!(await exists(path))) return '文件转换失败，未生成PDF文件';
  if ((await stat(path)).size > 0) return undefined;
  appLog.error('(文件导入)：转换后的PDF文件为空：', path);
  return '文件转换失败，生成的文件为空';
}

/*
 * Opens a project file, proves it whole and returns its header and description as parsed JSON. The
 * reading follows the layout of the file: the magic, the header text, then the content that the
 * digest covers and that begins with the description. Each step needs the end position found by
 * the one before, and one file handle serves them all. Unexpected errors, such as malformed JSON,
 * end in the same unreadable answer.
 */
import { createHash } from 'node:crypto';
import { type FileHandle, open } from 'node:fs/promises';
import { pipeline } from 'node:stream/promises';
import { appLog } from '../../log';
import { readBytes } from '../../verifyUpgradeFile';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, type FileHost } from './fileHost';
import type { Answer, FileRequests, ProjectFile } from './fileRequests';
import { toLocalPath } from './localPath';
import { toLog } from './toLog';

const MAGIC = 'BrixProject';
/**
 * The magic fills bytes 0 to 10, and bytes 11 and 12 are not read. The length of the header stands
 * at 13 and 14, so its text begins at 15.
 */
const HEADER_LENGTH_AT = 13;
/** The size of a record's head: two bytes that mean nothing here, and the length of what follows. */
const HEAD_BYTES = 4;

export const createProjectRequests = (host: FileHost): Pick<FileRequests, 'projectImport' | 'projectImportByPath'> => ({
  async projectImport(options) {
    appLog.info('(工程导入)：工程导入参数', toLog(options));
    const [path] = await askForFiles(host, { filters: [{ name: '', extensions: ['vprj'] }], ...options });
    return path ? getProjectDataByPath(path) : cancelledResult();
  },
  projectImportByPath: async ({ filePath }) =>
    filePath
      ? getProjectDataByPath(toLocalPath(filePath))
      : { code: ShellCode.cancelled, message: '文件路径为空!', data: {} },
});

/**
 * Reads the header and the description of a project file and tests that the file is whole. The rest, which may hold all
 * the pictures of a show, only passes through.
 */
export async function getProjectDataByPath(filePath: string): Promise<Answer<{ data: ProjectFile }>> {
  try {
    const file = await open(filePath);
    try {
      const { size } = await file.stat();
      // The size is compared first, so that a file shorter than the magic is refused without
      // reading beyond its end.
      const isProject = size >= MAGIC.length && (await readBytes(file, 0, MAGIC.length)).toString() === MAGIC;
      if (!isProject) return invalid('工程文件不合法!');

      const [headerText, headerEnd] = await readText(file, HEADER_LENGTH_AT);
      appLog.info('Project file headerData length: ', Buffer.byteLength(headerText));
      const headerData = JSON.parse(headerText);
      appLog.info('Project file headerData info: ', toLog(headerData));
      // Everything from the end of the header to the end of the file goes into the digest,
      // including the head of the description. It is checked before the description is parsed.
      const digest = await digestFrom(file, headerEnd);
      appLog.info('当前工程前端md5加密后md5值是: ', digest);
      // Either spelling of the key is accepted. A header with neither gives undefined, which
      // equals no digest, so the file is refused.
      if (digest !== (headerData.MD5 || headerData.md5)) return invalid('md5校验失败,工程文件不合法!');

      // `readText` wants the position of the length, which is the last two bytes of the head. With
      // a header ending at 115, the length stands at 117 and the text begins at 119.
      const [description] = await readText(file, headerEnd + HEAD_BYTES - 2);
      appLog.info('Project file json length: ', Buffer.byteLength(description));
      const jsonInfo = JSON.parse(description);
      appLog.info('Project file json info: ', toLog(jsonInfo));
      const data = { filePath, headerData, jsonInfo };
      return { code: 0, message: '工程文件解析成功!', data };
    } finally {
      await file.close();
    }
  } catch (error) {
    appLog.error('Project file decode failed, errorInfo: ', toLog({ error }));
    return { code: ShellCode.unreadable, message: '文件无法解析!', data: {} };
  }
}

const invalid = (message: string) => ({ code: ShellCode.invalidContent, message, data: {} }) as const;

async function readText(file: FileHandle, lengthAt: number): Promise<[text: string, end: number]> {
  const start = lengthAt + 2;
  const length = (await readBytes(file, lengthAt, 2)).readInt16LE();
  // The second value is the position just after the text: a length of 100 found at 13 gives a
  // start of 15 and an end of 115.
  return [(await readBytes(file, start, length)).toString(), start + length];
}

async function digestFrom(file: FileHandle, start: number): Promise<string> {
  const hash = createHash('md5');
  // Without `autoClose: false` the stream would close the handle when it ends, and the description
  // could no longer be read. Closing stays with `getProjectDataByPath`.
  await pipeline(file.createReadStream({ start, autoClose: false }), hash);
  return hash.digest('hex');
}

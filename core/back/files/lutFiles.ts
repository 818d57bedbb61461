/*
 * Lets the user pick a 3D lookup table and passes its text to the page once its shape fits. Size
 * is tested before the file is read, and then `isLut` compares the number of lines with the
 * declared size. A read failure and a wrong shape share the same final answer, though only the
 * failure is logged.
 */
import { readFile, stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { LUT_3D_SIZE } from '../../config';
import { appLog } from '../../log';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, type FileHost } from './fileHost';
import type { FileRequests } from './fileRequests';
import { toLog } from './toLog';

const MOST_BYTES = 10 * 1024 * 1024;
const DECIMAL = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i;

/**
 * Trimming also removes the carriage return of Windows line ends. Fields are separated by single
 * spaces, so two spaces in a row produce an additional empty field.
 */
const fieldsOf = (line: string) => line.trim().split(' ');
const isDataLine = (line: string) => {
  const fields = fieldsOf(line);
  return fields.length === 3 && fields.every((field) => DECIMAL.test(field));
};

export const createLutRequests = (host: FileHost): Pick<FileRequests, 'handleThreeDLUTImport'> => ({
  async handleThreeDLUTImport({ filters, buttonLabel } = {}) {
    appLog.info('(3DLUT)：3DLUT参数', toLog({ filters, buttonLabel }));
    const [path] = await askForFiles(host, { filters, buttonLabel });
    if (!path) return cancelledResult();
    try {
      if ((await stat(path)).size > MOST_BYTES) return { code: ShellCode.unreadable, message: '文件过大' };
      const fileData = await readFile(path, 'utf8');
      if (isLut(fileData)) return { code: 0, data: { fileData, fileName: basename(path) } };
    } catch (error) {
      appLog.warn('(3DLUT)', toLog({ error }));
    }
    return { code: ShellCode.invalidContent };
  },
});

/** Tests only the shape of a table in the Cube format: as many lines as its size asks for. */
export function isLut(text: string): boolean {
  const lines = text.split('\n').filter((line) => line.trim() !== '');
  const sizeField = fieldsOf(lines.find((line) => line.includes(LUT_3D_SIZE)) ?? '')[1] ?? '';
  const firstDataLine = lines.findIndex(isDataLine);
  // All non-empty lines from the first data line to the end are counted, whatever they hold. A
  // size of 2 asks for 2 ** 3 = 8 lines; a missing size leaves an empty field, which fails the
  // number test.
  return DECIMAL.test(sizeField) && firstDataLine >= 0 && lines.length - firstDataLine === Number(sizeField) ** 3;
}

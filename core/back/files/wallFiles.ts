/*
 * Answers requests from the pages to move correction data, device libraries and camera lists
 * between local files and a service. A handler that needs a file first settles its path, from the
 * request through `toLocalPath` or from a dialog of the host, and answers as cancelled when there
 * is none. Transfers to and from a service run inside a try, so a failed one becomes an answer
 * with a code and a text instead of a rejection. The handlers share the host and keep no state
 * between calls.
 */
import { stat } from 'node:fs/promises';
import { appLog } from '../../log';
import { followWriting, writeWhole } from '../../tool/writeWhole';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, askForTarget, type FileHost } from './fileHost';
import type { FileRequests } from './fileRequests';
import { toLocalPath } from './localPath';
import { downloadFile, fetchFile, readCode, sendForm, sendJson, serviceAddress, withinLimit } from './serviceFiles';
import { toLog } from './toLog';

/**
 * `createWallRequests` must return exactly the names picked here, and their parameters and answers
 * are typed by `FileRequests`.
 */
type WallRequests = Pick<
  FileRequests,
  | 'CTLFixAdjustImport'
  | 'CTLFixAdjustExport'
  | 'uploadCorrectionCoefficient'
  | 'exportCorrectionSelectFile'
  | 'exportCorrectionRequest'
  | 'handleExportDeviceBcpFile'
  | 'handleExportIpcFile'
>;

/**
 * The two device and camera exports answer a closed dialog with this code and text, while the
 * other handlers use `cancelledResult`.
 */
const saveCancelled = () => ({ code: ShellCode.saveCancelled, message: '用户点击了取消' }) as const;

/** The requests about the files of LED walls, and the one about the list of cameras. */
export function createWallRequests(host: FileHost): WallRequests {
  return {
    async CTLFixAdjustExport({ filters, buttonLabel, fileName, filePath, exportData }) {
      // A given path skips the dialog, and `fileName` then plays no part, as it is only the name
      // that the dialog suggests.
      const target = filePath
        ? toLocalPath(filePath)
        : await askForTarget(host, { filters, buttonLabel, defaultPath: fileName });
      if (!target) return cancelledResult();
      const { connectUrl, token, cabinetId, x, y, width, height } = exportData;
      // Height travels as `h` and width as `w`: cabinet 7 at x 0, y 1 with width 128 and height
      // 256 gives `?cabinetId=7&x=0&y=1&h=256&w=128`.
      const query = `?cabinetId=${cabinetId}&x=${x}&y=${y}&h=${height}&w=${width}`;
      const address = serviceAddress(connectUrl, `/vesko/v1/cabinet/correction/avgcoefficient${query}`);
      try {
        const headers = { Authorization: token };
        // `exportData` holds the token, so it must pass through `toLog`, which drops that key.
        appLog.info('(多批次调节导出)：导出接口信息', toLog(exportData));
        // The request is handed over as a function, so it is `writeWhole` that starts it. The
        // signal of `withinLimit` has to reach the fetch, or the limit could not stop it.
        await writeWhole(target, () => withinLimit(host.clock, (signal) => fetchFile(address, { headers, signal })));
        return { code: 0, message: '多批次文件写入成功' };
      } catch (error) {
        return { code: ShellCode.invalidContent, message: '多批次文件写入失败', exportData, error: describe(error) };
      }
    },

    // Without `maxBytes` the limit is `Infinity`, which no size exceeds.
    async CTLFixAdjustImport({ filters, buttonLabel, filePath, importData, maxBytes = Infinity }) {
      appLog.info('(多批次导入)：多批次导入参数', toLog({ filters, buttonLabel, importData }));
      // Only the first chosen file is used. An empty choice leaves `path` undefined, which counts
      // as cancelled.
      const [path] = filePath ? [toLocalPath(filePath)] : await askForFiles(host, { filters, buttonLabel });
      if (!path) return cancelledResult();
      // A file of exactly `maxBytes` still passes. One that cannot be read has size 0 here, so
      // this check does not stop it.
      if ((await sizeOf(path)) > maxBytes) return { code: ShellCode.unreadable, message: '文件过大' };
      const { connectUrl, token, params } = importData;
      const address = serviceAddress(connectUrl, '/vesko/v1/vexhub/cabinet/correction/avgcoefficient');
      appLog.info('(多批次调节导入)：导入接口信息', toLog(importData));
      try {
        const data = await withinLimit(host.clock, (signal) =>
          sendForm(address, { method: 'POST', token, signal }, [
            { name: 'params', text: JSON.stringify(params) },
            { name: 'file', path },
          ]),
        );
        appLog.info('(多批次调节导入)：导入协议返回结果', toLog(data));
        // The code comes from the reply of the service, so an answer without `error` can still
        // report a refusal.
        return { code: readCode(data), importData, data };
      } catch (error) {
        return { code: ShellCode.invalidContent, message: '多批次文件写入失败', importData, error: describe(error) };
      }
    },

    async uploadCorrectionCoefficient({ filters, filePath } = {}) {
      appLog.info('(上传校正系数解析)：上传校正系数解析参数', toLog({ filters }));
      const filePaths = filePath ? [toLocalPath(filePath)] : await askForFiles(host, { filters });
      // `Promise.all` keeps the order, so each size stands at the index of its path.
      const fileSizes = await Promise.all(filePaths.map(sizeOf));
      // The pages expect the code of a cancelled dialog here even when files were chosen.
      return { ...cancelledResult(), data: filePaths.length > 0 ? { filePaths, fileSizes } : {} };
    },

    // Only asks for the path and returns it as `data`; nothing is written here.
    async exportCorrectionSelectFile({ filters, buttonLabel, fileName }) {
      const data = await askForTarget(host, { filters, buttonLabel, defaultPath: fileName });
      return data ? { code: 0, message: '已选择上传文件!', data } : cancelledResult();
    },

    async exportCorrectionRequest(exportData) {
      const { exportUrl, params } = exportData;
      // The service gets a copy with the local path, while the answer returns `exportData` with
      // the path as the page sent it.
      const sent = { ...params, path: toLocalPath(params.path) };
      try {
        // Addresses with this part take the parameters as a POST body. Others take them as one
        // JSON text in the query, which has to be encoded.
        const answer = exportUrl.includes('cabinet/coefficient/export')
          ? sendJson(host.service.http + exportUrl, 'POST', sent)
          : sendJson(`${host.service.http}${exportUrl}?param=${encodeURIComponent(JSON.stringify(sent))}`, 'GET');
        // A reply with a code other than 0 must reject, so that `followWriting` and the catch
        // below both see the failure. A missing code counts as success.
        const written = answer.then((reply) => {
          if (reply.code) throw new Error(`The service refused: ${reply.code} ${reply.message ?? ''}`);
        });
        // Called before the wait, so the file is followed while the service is still working on
        // it.
        followWriting(sent.path, written);
        await written;
        return { code: 0, message: '校正系数导出成功', exportData };
      } catch (error) {
        appLog.error('(校正系数导出)', toLog({ error }));
        return { code: ShellCode.invalidContent, message: '校正系数导出失败', exportData, error: describe(error) };
      }
    },

    async handleExportDeviceBcpFile({ filters, buttonLabel, filePath: chosen, exportData }) {
      const filePath = chosen
        ? toLocalPath(chosen)
        : await askForTarget(host, { filters, buttonLabel, defaultPath: exportData.fileName });
      // Logs the number of bytes in place of the data itself.
      const facts = toLog({ fileName: exportData.fileName, size: exportData.data.length });
      appLog.info(filePath ? '(设备箱体库导出)请求数据参数' : '(设备箱体库导出)请求参数', facts);
      if (!filePath) return saveCancelled();
      // `Uint8Array.from` wraps numbers outside 0 to 255: 256 becomes 0 and -1 becomes 255.
      await writeWhole(filePath, Uint8Array.from(exportData.data));
      return { code: 0, message: '导出成功', res: { canceled: false, filePath }, exportData };
    },

    async handleExportIpcFile({ filters, buttonLabel, exportData }) {
      const filePath = await askForTarget(host, { filters, buttonLabel, defaultPath: exportData.fileName });
      if (!filePath) return saveCancelled();
      // Built before the download, so the answer to a failure names the chosen path too.
      const res = { canceled: false, filePath };
      try {
        await withinLimit(host.clock, (signal) => downloadFile(exportData.onlineFilePath, filePath, signal));
        return { code: 0, message: '导出成功', res };
      } catch (error) {
        appLog.error('(IPC导出)', toLog({ error }));
        return { code: ShellCode.invalidContent, message: '导出失败', res };
      }
    },
  };
}

/** The size of a file in bytes. A file that cannot be read has none. */
const sizeOf = (path: string) =>
  stat(path).then(
    ({ size }) => size,
    () => 0,
  );

/**
 * `JSON.stringify` turns a plain Error into `{}`, so its fields are copied by hand. Other thrown
 * values become the message: `throw 'x'` gives `{ message: 'x' }`.
 */
const describe = (error: unknown) =>
  error instanceof Error ? { name: error.name, message: error.message, stack: error.stack } : { message: `${error}` };

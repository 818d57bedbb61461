/*
 * Moves interface description files between the local disk and a device's HTTP service. Every
 * request is first reduced to one local path, which comes from a dialog or from the page, and then
 * ends in `upload` or `download`, while an empty choice gives the cancelled answer. The two file
 * kinds share this path and differ only in the data of their `FileKind` and in a few branches. No
 * state is kept between calls; the clock of the host is handed down for the time limit of each
 * transfer.
 */
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import type { Clock } from '../../../platform/clock';
import { appLog } from '../../log';
import { writeWhole } from '../../tool/writeWhole';
import { cancelledResult, ShellCode } from '../shellResult';
import { askForFiles, askForTarget, type FileHost } from './fileHost';
import type { Answer, FileRequests, InterfaceDownload, InterfaceImport, UploadAnswer } from './fileRequests';
import { toLocalPath } from './localPath';
import { fetchFile, readCode, sendForm, serviceAddress, withinLimit } from './serviceFiles';
import { toLog } from './toLog';

const MOST_BYTES = 1024 * 1024;

type InterfaceRequests = Pick<
  FileRequests,
  | 'handleEdidImport'
  | 'edidImportByPath'
  | 'handleEdidExport'
  | 'edidExportByPath'
  | 'handleSdpExport'
  | 'sdpExportByPath'
>;

interface FileKind {
  name: 'EDID' | 'SDP';
  path: string;
  fileName: string;
}

const EDID: FileKind = { name: 'EDID', path: '/vesko/v1/interface/edid-file', fileName: 'EDID.bin' };
const SDP: FileKind = { name: 'SDP', path: '/vesko/v1/interface/sdp-file', fileName: 'Device.sdp' };

/** The requests that move EDID and SDP files between the disk and the interfaces of a device. */
export function createInterfaceRequests(host: FileHost): InterfaceRequests {
  const exportByDialog =
    (kind: FileKind): FileRequests['handleEdidExport'] =>
    async ({ filters, buttonLabel, fileName, importData }) => {
      // The dialog proposes the file name that the page sent; the name in `FileKind` plays no part
      // until `download` reports its result.
      const path = await askForTarget(host, { filters, buttonLabel, defaultPath: fileName });
      return path ? download(kind, path, importData, host.clock) : cancelledResult();
    };
  const exportByPath =
    (kind: FileKind): FileRequests['edidExportByPath'] =>
    async ({ filePath, importData }) =>
      download(kind, toLocalPath(filePath), importData, host.clock);

  return {
    async handleEdidImport({ filters, buttonLabel, ...data }) {
      appLog.info('(EDID导入)：EDID导入参数', toLog({ filters, buttonLabel, ...data }));
      // An empty list leaves `path` undefined, which becomes the cancelled answer. Whether the
      // file goes out as EDID or SDP is decided by `sdpImport` inside `data`, not by its
      // extension.
      const [path] = await askForFiles(host, { filters, buttonLabel });
      return path ? upload(path, data, host.clock) : cancelledResult();
    },
    edidImportByPath: async ({ filePath, ...data }) => upload(toLocalPath(filePath), data, host.clock),
    handleEdidExport: exportByDialog(EDID),
    edidExportByPath: exportByPath(EDID),
    handleSdpExport: exportByDialog(SDP),
    sdpExportByPath: exportByPath(SDP),
  };
}

async function upload(path: string, { importData, sdpImport }: InterfaceImport, clock: Clock): Promise<UploadAnswer> {
  // A file of exactly 1,048,576 bytes still passes. This test stands outside the try block, so a
  // path that cannot be examined rejects the call for both kinds.
  if ((await stat(path)).size > MOST_BYTES) return { code: ShellCode.unreadable, message: '文件过大' };
  const { name, path: address } = sdpImport ? SDP : EDID;
  const { connectUrl, token, interfaceIds } = importData;
  appLog.info(`(${name}导入)：${name}导入接口信息`, toLog(importData));
  try {
    const reply = await withinLimit(clock, (signal) =>
      sendForm(serviceAddress(connectUrl, address), { method: 'PUT', token, signal }, [
        { name: 'file', path },
        { name: 'interfaceIds', text: JSON.stringify(interfaceIds) },
      ]),
    );
    appLog.info(`(${name}导入)：${name}导入协议返回结果`, toLog(reply));
    // The code is taken from the reply of the device, so an answer without an exception may still
    // carry a refusal.
    return { code: readCode(reply), message: '' };
  } catch (error) {
    // The pages tell the two kinds apart: a failed EDID upload is a rejected call.
    if (!sdpImport) throw error;
    return { code: ShellCode.invalidContent, message: `文件上传异常: ${error}` };
  }
}

async function download(
  { name, path, fileName }: FileKind,
  target: string,
  importData: InterfaceDownload,
  clock: Clock,
): Promise<Answer<{ fileName: string }>> {
  const { connectUrl, token, interfaceId, respondsType } = importData;
  // Only EDID addresses get this part. The comparison with undefined lets a 0 through:
  // `interfaceId` 3 with `respondsType` 0 ends in `?interfaceId=3&respondsType=0`.
  const variant = name === 'EDID' && respondsType !== undefined ? `&respondsType=${respondsType}` : '';
  try {
    const address = serviceAddress(connectUrl, `${path}?interfaceId=${interfaceId}${variant}`);
    const headers = { Authorization: token };
    const written = basename(target) || fileName;
    await writeWhole(target, async () => {
      const bytes = await withinLimit(clock, (signal) => fetchFile(address, { headers, signal }));
      // Thrown inside the callback, so an empty reply is never handed to `writeWhole` as content
      // and ends in the failure answer below.
      if (bytes.length === 0) throw new Error('The device returned an empty file.');
      return bytes;
    });
    appLog.info(`(${name}导出)：${name}导出接口信息`, toLog(importData));
    appLog.info(`(${name}导出)：${name}导出的文件名称是：`, toLog(written));
    return { code: 0, fileName: written, message: `${name}文件写入成功` };
  } catch (error) {
    appLog.error(`(${name}导出)`, toLog({ error }));
    return { code: ShellCode.invalidContent, message: `${name}文件写入失败` };
  }
}

// Tests upgrade packages of the devices and packages of plug-ins. All numbers in both are little-endian.
import { createHash, randomUUID } from 'node:crypto';
import { type FileHandle, open } from 'node:fs/promises';
import { basename } from 'node:path';
import type { Worker } from 'node:worker_threads';
import type { PlugInCheck } from './back/files/fileRequests';
import { appLog } from './log';

const UPGRADE_MAGIC = 'Brix';
const PLUG_IN_MAGIC = 'Plugin';
const PLUG_IN_OF_THIS_CONSOLE = 1;
const TAG_HEADER = 0;
const TAG_DESCRIPTION = 1;
const TAG_PAYLOAD = 2;

export interface UpgradeCheck {
  isLegal: boolean;
  /** The description of the package. */
  confData: Record<string, unknown> | null;
}

export const generateHash = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex');

/** Reads the magic and the description, however large the package is. */
export async function verifyUpgradeFile(path: string): Promise<UpgradeCheck> {
  const file = await open(path);
  try {
    if ((await readSome(file, 0, 4)).toString() !== UPGRADE_MAGIC) return { isLegal: false, confData: null };
    const length = (await readBytes(file, 4, 4)).readInt32LE();
    return { isLegal: true, confData: JSON.parse((await readBytes(file, 8, length)).toString()) };
  } finally {
    await file.close();
  }
}

export interface WorkerRequest {
  type: string;
  param: string;
  requestId: string;
}

export type WorkerReply = { requestId: string } & ({ data: UpgradeCheck } | { error: unknown });

/** Tests an upgrade package on the worker thread, or here when that thread has ended. */
export function verifyUpgradeFileInWorker(path: string, worker: Worker): Promise<UpgradeCheck> {
  if (worker.threadId < 0) return verifyUpgradeFile(path);
  const requestId = randomUUID();
  return new Promise<UpgradeCheck>((resolve, reject) => {
    const settle = (act: () => void) => {
      worker.off('message', onReply).off('error', onError).off('exit', onExit);
      act();
    };
    const onReply = (reply: WorkerReply) => {
      if (reply.requestId !== requestId) return;
      settle(() => ('error' in reply ? reject(reply.error) : resolve(reply.data)));
    };
    const onError = (error: unknown) => settle(() => reject(error));
    const onExit = () => settle(() => reject(new Error('The worker thread has ended.')));
    worker.on('message', onReply).on('error', onError).on('exit', onExit);
    worker.postMessage({ type: 'verifyUpgradeFile', param: path, requestId } satisfies WorkerRequest);
  });
}

/** Tests a plug-in package whole and gives its bytes. Fails when its records cannot be read. */
export async function verifyPlugInUpgradeFile(_event: unknown, path: string): Promise<PlugInCheck> {
  appLog.info('filePath', path);
  const file = await open(path);
  try {
    const magic = (await readSome(file, 0, PLUG_IN_MAGIC.length)).toString();
    appLog.info('tag', JSON.stringify(magic));
    appLog.info('[插件]是否以Plugin开头', magic === PLUG_IN_MAGIC);
    if (magic !== PLUG_IN_MAGIC) return { isLegal: false };

    const first = await readTagContents(file, PLUG_IN_MAGIC.length);
    const second = await readTagContents(file, first.end);
    const texts = new Map([first, second].map(({ tag, text }) => [tag, text]));
    const header = JSON.parse(texts.get(TAG_HEADER) ?? '');
    const description = JSON.parse(texts.get(TAG_DESCRIPTION) ?? '');
    const payload = await readTagContents(file, second.end);
    if (payload.tag !== TAG_PAYLOAD) throw new Error('The package has no payload where it should be.');

    const bytes = await readSome(file, 0, (await file.stat()).size);
    // A package that was cut short also has a payload, but with another digest.
    const md5 = generateHash(bytes.subarray(payload.end, payload.end + payload.length));
    const isLegal = md5 === header.md5 && description.pluginType === PLUG_IN_OF_THIS_CONSOLE;
    appLog.info('[插件]插件文件是否合法', isLegal, basename(path));
    return { isLegal, file: bytes, fileName: basename(path), config: { md5, plugin: description.pluginType } };
  } finally {
    await file.close();
  }
}

/**
 * Reads one record of a package. `end` is where the next record begins; for the payload, whose bytes are left unread,
 * it is where these begin.
 */
export async function readTagContents(file: FileHandle, position: number) {
  const head = await readBytes(file, position, 6);
  const [tag, length, start] = [head.readInt16LE(), head.readInt32LE(2), position + 6];
  if (length < 0) throw new Error('A record has a negative length.');
  if (tag === TAG_PAYLOAD) return { tag, length, text: '', end: start };
  return { tag, length, text: (await readBytes(file, start, length)).toString(), end: start + length };
}

/** Reads this many bytes. Fails when the file has fewer, before a damaged length can take all memory. */
export async function readBytes(file: FileHandle, position: number, length: number): Promise<Buffer> {
  if (length < 0 || position + length > (await file.stat()).size) throw new Error('The file ends too early.');
  return readSome(file, position, length);
}

async function readSome(file: FileHandle, position: number, length: number): Promise<Buffer> {
  const bytes = Buffer.alloc(length);
  let filled = 0;
  while (filled < length) {
    const { bytesRead } = await file.read(bytes, filled, length - filled, position + filled);
    if (bytesRead === 0) break;
    filled += bytesRead;
  }
  return bytes.subarray(0, filled);
}

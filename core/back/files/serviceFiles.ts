import { once } from 'node:events';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { basename } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Clock } from '../../../platform/clock';
import { openRequest } from '../../../utils/deviceServiceEndpoint';
import { isRecord } from '../../packagedConfig';
import { writeWhole } from '../../tool/writeWhole';
import { ShellCode } from '../shellResult';

/** How long a device may take for one file. One whose cable was pulled never answers, and nobody would learn of it. */
const LONGEST_TRANSFER_MS = 60_000;

/** The most bytes of one reply: far more than any file has. A device that never stops sending would end the shell. */
const MOST_REPLY_BYTES = 1024 ** 3;

interface RequestOptions {
  method?: string;
  headers?: Record<string, string | number>;
  signal?: AbortSignal;
}

/** Gives up a transfer that takes too long. */
export function withinLimit<Result>(clock: Clock, transfer: (signal: AbortSignal) => Promise<Result>): Promise<Result> {
  const controller = new AbortController();
  const cancel = clock.after(LONGEST_TRANSFER_MS, () => controller.abort());
  return transfer(controller.signal).finally(cancel);
}

/** Puts a path of the service behind the address of a device. */
export const serviceAddress = (connectUrl: string, path: string) => connectUrl.replace(/\/+$/, '') + path;

/** Sends a request and gives the reply, with its body still to come. Fails unless the status says success. */
async function request(
  address: string,
  { method = 'GET', headers = {}, signal }: RequestOptions = {},
  body: Readable = Readable.from([]),
): Promise<IncomingMessage> {
  const sent = openRequest(new URL(address), { method, headers, signal });
  const replied = once(sent, 'response') as Promise<[IncomingMessage]>;
  // A service that refuses early closes the connection in the middle of the upload. Its reply says more than that.
  const [[reply]] = await Promise.all([replied, pipeline(body, sent).catch(() => {})]);
  const status = reply.statusCode ?? 0;
  if (status >= 200 && status < 300) return reply;
  reply.resume();
  throw new Error(`响应错误，状态码是 ${status}`);
}

/** Reads a reply to its end, and gives one up that is longer than any file. */
export async function readWhole(reply: Readable, mostBytes = MOST_REPLY_BYTES): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of reply) {
    size += chunk.length;
    if (size > mostBytes) throw new Error('The reply is too long.');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks, size);
}

/** Fetches the bytes of a file. */
export async function fetchFile(address: string, options?: RequestOptions): Promise<Buffer> {
  return readFileBytes(await request(address, options));
}

/** Reads the file in a reply. A refusal comes as JSON with a success status, and must not pass for the file. */
async function readFileBytes(reply: IncomingMessage): Promise<Buffer> {
  const bytes = await readWhole(reply);
  const refusal = readRefusal(bytes);
  if (refusal) throw new Error(`The service refused: ${refusal}`);
  return bytes;
}

/** Downloads a file onto the disk, either whole or not at all. */
export async function downloadFile(address: string, path: string, signal?: AbortSignal): Promise<{ code: 0 }> {
  await writeWhole(path, async () => {
    const reply = await request(address, { signal });
    if (reply.statusCode === 200) return readFileBytes(reply);
    reply.resume();
    throw new Error(`响应错误，状态码是 ${reply.statusCode}`);
  });
  return { code: 0 };
}

/** The parts of an upload in their order: a text, or the file at a path. */
export type FormPart = { name: string } & ({ text: string } | { path: string });

/** Uploads a file and gives the service's reply. The file is read from the disk as it is sent. */
export async function sendForm(
  address: string,
  { method, token, signal }: { method: string; token: string; signal?: AbortSignal },
  parts: FormPart[],
): Promise<Record<string, unknown>> {
  const boundary = `----vesko${Date.now().toString(36)}${Math.random().toString(36).slice(2)}`;
  const prepared = await Promise.all(parts.map((part) => preparePart(part, boundary)));
  const end = Buffer.from(`--${boundary}--\r\n`);
  const length = prepared.reduce((total, part) => total + part.head.length + part.size + 2, end.length);

  async function* write() {
    for (const { head, read } of prepared) {
      yield head;
      yield* read();
      yield Buffer.from('\r\n');
    }
    yield end;
  }
  const headers = {
    Authorization: token,
    contentType: 'multipart/form-data',
    'Content-Type': `multipart/form-data; boundary=${boundary}`,
    'Content-Length': length,
  };
  return toRecord(await readWhole(await request(address, { method, headers, signal }, Readable.from(write()))));
}

async function preparePart(part: FormPart, boundary: string) {
  const isText = 'text' in part;
  const name = isText ? '' : `; filename="${basename(part.path).replace(/["\r\n]/g, encodeURIComponent)}"`;
  const type = isText ? '' : 'Content-Type: application/octet-stream\r\n';
  const head = Buffer.from(
    `--${boundary}\r\nContent-Disposition: form-data; name="${part.name}"${name}\r\n${type}\r\n`,
  );
  if (isText) return { head, size: Buffer.byteLength(part.text), read: () => [Buffer.from(part.text)] };
  return { head, size: (await stat(part.path)).size, read: () => createReadStream(part.path) as AsyncIterable<Buffer> };
}

/** Sends JSON, or no body, and gives the service's reply: an empty record when it says nothing. */
export async function sendJson(address: string, method: 'GET' | 'POST', body?: unknown) {
  const content = body === undefined ? undefined : Buffer.from(JSON.stringify(body));
  const headers = content && {
    contentType: 'application/json',
    'Content-Type': 'application/json',
    'Content-Length': content.length,
  };
  return toRecord(await readWhole(await request(address, { method, headers }, content && Readable.from([content]))));
}

/** The code of the service's reply to an upload. A reply without a code has not confirmed the file. */
export const readCode = ({ code }: Record<string, unknown>): number =>
  typeof code === 'number' ? code : ShellCode.unknownError;

/** The reply as a record, which is empty when its body is no JSON. */
function toRecord(body: Buffer): Record<string, unknown> {
  try {
    const parsed: unknown = JSON.parse(new TextDecoder().decode(body));
    return isRecord(parsed) ? parsed : {};
  } catch {
    return {};
  }
}

function readRefusal(bytes: Buffer): string | undefined {
  if (bytes[0] !== 0x7b || bytes.length > 65_536) return undefined;
  try {
    const { code, message } = JSON.parse(bytes.toString());
    return typeof code === 'number' && code !== 0 ? `${code} ${message ?? ''}` : undefined;
  } catch {
    return undefined;
  }
}

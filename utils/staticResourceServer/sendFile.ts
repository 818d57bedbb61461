import { createReadStream, type Stats } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { getCacheControl, getContentType, MIME_TYPES } from './fileKinds';
import { getHtmlBaseHref, insertScript, rewriteHtmlWithBase } from './indexDocument';
import type { ShellAnswer } from './messages';

export function sendText(response: ServerResponse, status: number, text: string, headers = {}): void {
  response.writeHead(status, { ...headers, 'Cache-Control': 'no-store', 'Content-Type': 'text/plain; charset=utf-8' });
  response.end(text);
}

export interface Sending {
  rootPath: string;
  /** The path of the file below the root. */
  path: string;
  /** Runs in the document before its own scripts. It is for one load alone, so browsers do not keep the document. */
  script?: string;
  /** Whether browsers get the file whose cache outlasts the console. */
  isForTabs: boolean;
}

/** Sends a file. A Range header is ignored. Fails when the file cannot be read. */
export async function sendFile(request: IncomingMessage, response: ServerResponse, sending: Sending) {
  const { rootPath, path, script, isForTabs } = sending;
  const file = join(rootPath, path);
  const stats = await stat(file);
  const validators = {
    'Cache-Control': script ? 'no-store' : isForTabs ? 'no-cache' : getCacheControl(path),
    ETag: createEtag(stats),
    'Last-Modified': stats.mtime.toUTCString(),
    'X-Content-Type-Options': 'nosniff',
  };
  const headers = { ...validators, 'Content-Type': getContentType(path) };

  const base = getHtmlBaseHref(path);
  if (base || script) {
    const text = await readFile(file, 'utf8');
    const html = insertScript(base ? rewriteHtmlWithBase(text, base) : text, script);
    response.writeHead(200, { ...headers, 'Content-Length': Buffer.byteLength(html) }).end(html);
  } else if (isNotModified(request, stats)) {
    response.writeHead(304, validators).end();
  } else {
    const body = request.method === 'HEAD' ? undefined : await openForReading(file);
    response.writeHead(200, { ...headers, 'Accept-Ranges': 'bytes', 'Content-Length': stats.size });
    if (body) await pipeline(body, response);
    else response.end();
  }
}

/** Sends what the shell has for a page. Nothing keeps it, since a disk may hold something else the next time. */
export async function sendAnswer(
  response: ServerResponse,
  answer: Exclude<ShellAnswer, { script: string }> | undefined,
): Promise<void> {
  if (!answer) return sendText(response, 404, 'Not found');
  if ('status' in answer) {
    const { status, location, html } = answer;
    const headers = {
      'Cache-Control': 'no-store',
      'Content-Type': MIME_TYPES.html,
      ...(location && { Location: location }),
    };
    response.writeHead(status, headers).end(html);
    return;
  }
  const headers = {
    'Content-Type': answer.type,
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
  };
  try {
    if ('bytes' in answer) {
      response.writeHead(200, { ...headers, 'Content-Length': answer.bytes.length }).end(answer.bytes);
    } else {
      const [{ size }, body] = await Promise.all([stat(answer.path), openForReading(answer.path)]);
      await pipeline(body, response.writeHead(200, { ...headers, 'Content-Length': size }));
    }
  } catch {
    if (!response.headersSent) sendText(response, 404, 'Not found');
    else response.destroy();
  }
}

/** Opens before the head goes out, so that a file that cannot be read is not announced with status 200. */
function openForReading(file: string): Promise<NodeJS.ReadableStream> {
  const stream = createReadStream(file);
  return new Promise((resolve, reject) => stream.once('ready', () => resolve(stream)).once('error', reject));
}

const createEtag = ({ size, mtimeMs }: Stats) => `W/"${size}-${Math.floor(mtimeMs)}"`;

function isNotModified({ headers }: IncomingMessage, stats: Stats): boolean {
  const tags = headers['if-none-match'];
  return tags ? isEtagMatched(tags, createEtag(stats)) : isModifiedSinceMatched(headers['if-modified-since'], stats);
}

function isEtagMatched(tags: string, etag: string): boolean {
  const strip = (tag: string) => tag.trim().replace(/^W\//, '');
  return tags.trim() === '*' || tags.split(',').map(strip).includes(strip(etag));
}

const isModifiedSinceMatched = (since: string | undefined, { mtimeMs }: Stats) =>
  Math.floor(mtimeMs / 1000) * 1000 <= Date.parse(since ?? '');

import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { Busboy, type BusboyHeaders } from '@fastify/busboy';
import type { Command, Form, UploadedFile } from '../model/command';

/** Enough for the largest picture. A larger file only streams through, to be measured. */
const KEPT_FILE_MAX_BYTES = 128 * 1024 * 1024;

/** A body that is no JSON counts as none; an endpoint that needs one refuses the request. */
export async function readContent(request: IncomingMessage): Promise<Pick<Command, 'body' | 'form'>> {
  if (request.headers['content-type']?.startsWith('multipart/form-data')) return { form: await readForm(request) };
  const body = await text(request);
  try {
    return { body: JSON.parse(body) };
  } catch {
    return {};
  }
}

/** Fails when the upload breaks off, so that half a file is never taken for a whole one. */
async function readForm(request: IncomingMessage): Promise<Form> {
  const fields: Form['fields'] = {};
  const files: UploadedFile[] = [];
  const parser = new Busboy({ headers: request.headers as BusboyHeaders });
  parser.on('field', (name, value) => Object.assign(fields, { [name]: value }));
  parser.on('file', (field, content, name) => files.push(measureFile(field, name, content)));
  await pipeline(request, parser);
  return { fields, files };
}

/** The record is complete when the content has ended. */
function measureFile(field: string, name: string, content: Readable): UploadedFile {
  const file: UploadedFile = { field, name, size: 0, md5: '' };
  const hash = createHash('md5');
  const chunks: Buffer[] = [];
  content.on('data', (chunk: Buffer) => {
    hash.update(chunk);
    file.size += chunk.length;
    if (file.size <= KEPT_FILE_MAX_BYTES) chunks.push(chunk);
    else chunks.length = 0;
  });
  content.on('end', () => {
    file.md5 = hash.digest('hex');
    if (file.size <= KEPT_FILE_MAX_BYTES) file.bytes = Buffer.concat(chunks);
  });
  // The parser fails with the same error.
  content.on('error', () => {});
  return file;
}

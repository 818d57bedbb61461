import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { Busboy, type BusboyHeaders } from '@fastify/busboy';
import type { Command, Form, UploadedFile } from '../model/command';

/** The size up to which files are kept, which is enough for the largest picture. Larger ones are only measured. */
const KEPT_FILE_MAX_BYTES = 128 * 1024 * 1024;

/** Reads the body of a request. One that is no JSON counts as none, and is refused by an endpoint that needs one. */
export async function readContent(request: IncomingMessage): Promise<Pick<Command, 'body' | 'form'>> {
  if (request.headers['content-type']?.startsWith('multipart/form-data')) return { form: await readForm(request) };
  const body = await text(request);
  try {
    return { body: JSON.parse(body) };
  } catch {
    return {};
  }
}

/** Reads a form. Fails when the upload breaks off, so that half a file is never taken for a whole one. */
async function readForm(request: IncomingMessage): Promise<Form> {
  const fields: Form['fields'] = {};
  const files: UploadedFile[] = [];
  const parser = new Busboy({ headers: request.headers as BusboyHeaders });
  parser.on('field', (name, value) => Object.assign(fields, { [name]: value }));
  parser.on('file', (field, content, name) => files.push(measureFile(field, name, content)));
  await pipeline(request, parser);
  return { fields, files };
}

/** Measures a file as it arrives. Its record is complete when the content has ended. */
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
  // The error is ignored here, because the parser fails with the same one.
  content.on('error', () => {});
  return file;
}

import { open, readFile } from 'node:fs/promises';
import { extname } from 'node:path';

export const ALLOWED_EXTENSIONS = ['pdf', 'ppt', 'pptx', 'doc', 'docx', 'xls', 'xlsx', 'txt'];

const PDF = Buffer.from('%PDF-');
const COMPOUND_FILE = Buffer.from('d0cf11e0a1b11ae1', 'hex');
const ZIP = Buffer.from('504b0304', 'hex');

/** Tests whether a document is what its extension says. Fails when the file cannot be read. */
export async function validateFileType(filePath: string): Promise<{ code: number; message: string }> {
  const head = await readHead(filePath);
  const extension = extname(filePath).slice(1).toLowerCase();
  if (!ALLOWED_EXTENSIONS.includes(extension)) return { code: 108, message: '文件格式不满足!' };

  const signature = extension === 'pdf' ? PDF : extension.endsWith('x') ? ZIP : COMPOUND_FILE;
  const isSound =
    extension === 'txt' ? await isPlainText(filePath) : signature.equals(head.subarray(0, signature.length));
  return isSound ? { code: 0, message: '文件格式正常' } : { code: 105, message: '文件损坏' };
}

async function readHead(filePath: string): Promise<Buffer> {
  const file = await open(filePath);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(8), 0, 8, 0);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/**
 * Text files name no encoding. Those from older Chinese systems are in GB 18030, which is tried last as it fits most
 * bytes.
 */
const TEXT_ENCODINGS = ['utf-8', 'gb18030'];

async function isPlainText(filePath: string): Promise<boolean> {
  const bytes = await readFile(filePath).catch(() => undefined);
  return bytes !== undefined && TEXT_ENCODINGS.some((encoding) => isTextIn(encoding, bytes));
}

/** Whether the bytes are text in this encoding, without the control characters that only other files have. */
function isTextIn(encoding: string, bytes: Buffer): boolean {
  try {
    return !/[^\t\n\r\P{Cc}]/u.test(new TextDecoder(encoding, { fatal: true }).decode(bytes));
  } catch {
    return false;
  }
}

import { createWriteStream } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { promisify } from 'node:util';
import { type Entry, open, type ZipFile } from 'yauzl';
import { isInside } from '../../../utils/isInside';

const FILE_KIND = 0o170000;
const LINK = 0o120000;

/** Unpacks a zip archive into a folder. Fails for links and for names that lead out of the folder or that no file has. */
export async function unpack(archivePath: string, folder: string): Promise<void> {
  const archive = await promisify<string, object, ZipFile>(open as never)(archivePath, { lazyEntries: true });
  try {
    for await (const entry of readEntries(archive)) await unpackEntry(archive, entry, folder);
  } finally {
    archive.close();
  }
}

async function* readEntries(archive: ZipFile): AsyncGenerator<Entry> {
  for (;;) {
    const entry = await new Promise<Entry | undefined>((resolve, reject) => {
      archive.removeAllListeners();
      archive.once('entry', resolve).once('end', resolve).once('error', reject).readEntry();
    });
    if (!entry) return;
    yield entry;
  }
}

async function unpackEntry(archive: ZipFile, entry: Entry, folder: string): Promise<void> {
  const target = join(folder, entry.fileName);
  const isLink = ((entry.externalFileAttributes >>> 16) & FILE_KIND) === LINK;
  const isName = !entry.fileName.includes('\0');
  if (isLink || !isName || !isInside(folder, target)) throw new Error(`The archive must not hold ${entry.fileName}.`);
  if (entry.fileName.endsWith('/')) return void (await mkdir(target, { recursive: true }));

  await mkdir(dirname(target), { recursive: true });
  const content = await promisify(archive.openReadStream.bind(archive) as never)(entry as never);
  await pipeline(content as unknown as NodeJS.ReadableStream, createWriteStream(target));
}

import { createWriteStream } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { promisify } from 'node:util';
import { type Entry, open, type ZipFile } from 'yauzl';
import { isInside } from '../../tool/isInside';

const FILE_KIND = 0o170000;
const LINK = 0o120000;

/** Far more than any package holds. A small archive can unpack to more than the disk takes. */
const LIMITS = { entries: 1000, bytes: 4 * 1024 ** 3 };

export class TooLargeArchive extends Error {}

/**
 * Unpacks a zip archive into a folder. Fails for links, for names that lead out of the folder or that no file has, and
 * for more than the limits allow. What was unpacked before that stays.
 */
export async function unpack(archivePath: string, folder: string, limits = LIMITS): Promise<void> {
  const left = { ...limits };
  const archive = await promisify<string, object, ZipFile>(open as never)(archivePath, { lazyEntries: true });
  try {
    for await (const entry of readEntries(archive)) {
      left.entries -= 1;
      // An entry that turns out larger than it says fails while it is unpacked.
      left.bytes -= entry.uncompressedSize;
      if (left.entries < 0 || left.bytes < 0) throw new TooLargeArchive('The archive holds too much.');
      await unpackEntry(archive, entry, folder);
    }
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

import { randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { open, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { type Clock, pause } from '../../platform/clock';
import { messageOf } from '../log';

/** A file that is not there, and why. */
export type LostFile = [path: string, reason: string];

type Content = Uint8Array | AsyncIterable<Uint8Array>;

/** How long a file that is given up may take to vanish. */
const CLEAN_UP_MS = 1000;

interface Writing {
  path: string;
  /** Gives the file up. */
  stop: AbortController;
  /** Resolves when nothing is written any more, to the reason when the file is not there. */
  ended: Promise<string | undefined>;
}

/** The files that are being written, or whose content is on its way from a device. */
const writings = new Set<Writing>();

/**
 * Replaces a file by this content, or leaves it as it was: a disk can be full or pulled out in the middle. Content that
 * takes its time is given as a function. The disk is opened before that, so that another one which takes its place
 * meanwhile gets nothing.
 */
export function writeWhole(path: string, content: Content | (() => Promise<Content>)): Promise<void> {
  const stop = new AbortController();
  const written = replaceFile(path, content, { signal: stop.signal });
  followWriting(path, written, stop);
  return written;
}

/** Has a quit wait until a file is written, also one that the browser writes. */
export function followWriting(path: string, written: Promise<void>, stop = new AbortController()): void {
  const writing: Writing = { path, stop, ended: written.then(() => undefined, messageOf) };
  writings.add(writing);
  void writing.ended.then(() => writings.delete(writing));
}

/** Replaces a file like `writeWhole`, but no quit waits for it or tells the operator that it is lost. */
export async function replaceFile(
  path: string,
  content: Content | (() => Promise<Content>),
  { signal, mode }: { signal?: AbortSignal; mode?: number },
): Promise<void> {
  // The unfinished file has a short name of its own: that of the target may be as long as a name can be.
  const unfinished = join(dirname(path), `${randomUUID().slice(0, 8)}.part`);
  const stopped = new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  stopped.catch(() => {});
  try {
    const file = await open(unfinished, 'wx', mode);
    try {
      const made = typeof content === 'function' ? await Promise.race([content(), stopped]) : content;
      await writeFile(file, made, { signal });
      await file.sync();
    } finally {
      await file.close();
    }
    await rename(unfinished, path);
  } catch (error) {
    await rm(unfinished, { force: true }).catch(() => {});
    throw error;
  }
}

/**
 * Waits until nothing is written any more, and gives up what is not complete within this time. Resolves to the files
 * that are not there.
 */
export async function finishWriting(clock: Clock, limitMs: number): Promise<LostFile[]> {
  const lost: LostFile[] = [];
  let isLate = false;
  const late = pause(clock, limitMs).then(() => {
    isLate = true;
    return 'The console has ended.';
  });
  async function finish({ path, stop, ended }: Writing): Promise<void> {
    const reason = await Promise.race([ended, late]);
    if (isLate) stop.abort();
    // What is complete by now is not lost.
    const end = await Promise.race([ended, pause(clock, CLEAN_UP_MS).then(() => reason)]);
    if (reason && end) lost.push([path, reason]);
  }
  // A request may write several files, one after the other.
  while (writings.size > 0 && !isLate) await Promise.all([...writings].map(finish));
  return lost;
}

/** Copies a file, and leaves an older one at the target as it was when that fails. */
export const copyWhole = (source: string, target: string): Promise<void> => writeWhole(target, readOnDemand(source));

/**
 * Opens a file only once its content is wanted. A mere stream opens it at once. It would stay open when the target cannot
 * be written, and could fail before anyone listens to it.
 */
async function* readOnDemand(path: string): AsyncGenerator<Uint8Array> {
  yield* createReadStream(path);
}

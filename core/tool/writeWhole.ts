import { createReadStream } from 'node:fs';
import { readdir, rm } from 'node:fs/promises';
import { dirname, parse } from 'node:path';
import { type Clock, pause } from '../../platform/clock';
import { messageOf, warnOf } from '../log';
import { getStore, type UnsavedFile } from '../store';
import { isThere } from './isThere';
import { type Content, nameUnfinished, replaceFile } from './replaceFile';

/** Why a file is not there that the end of the console has cut off. */
const CUT_OFF = 'The console has ended.';
/** How long a file that is given up may take to vanish. */
const CLEAN_UP_MS = 1000;

interface Writing {
  /** Gives the file up. */
  stop: AbortController;
  /** Resolves when nothing is written any more, to the reason when the file is not there. */
  ended: Promise<string | undefined>;
}

/** The files that are being written, or whose content is on its way from a device. */
const writings = new Map<UnsavedFile, Writing>();
/** Whether the console is ending. Nobody but the next start can say then that a file is not there. */
let isEnding = false;

const listNoted = () => getStore().get('unsavedFiles') ?? [];

/** Forgets a file that is complete, or of which somebody knows that it is not there. */
export const strikeOff = (file: UnsavedFile): void =>
  getStore().set({ unsavedFiles: listNoted().filter((other) => other !== file) });

/** Replaces a file by this content, or leaves it as it was. */
export function writeWhole(path: string, content: Content): Promise<void> {
  const stop = new AbortController();
  const unfinished = nameUnfinished(path);
  const written = replaceFile(path, content, { signal: stop.signal, unfinished });
  followWriting(path, written, { stop, unfinished });
  return written;
}

/**
 * Notes a file until it is written, also one that the browser or the device service writes. A quit waits for it. However
 * the console ends before, the operator hears that the file is not there.
 */
export function followWriting(
  path: string,
  written: Promise<void>,
  { stop = new AbortController(), unfinished }: { stop?: AbortController; unfinished?: string } = {},
): void {
  const file: UnsavedFile = { path, unfinished };
  const writing: Writing = { stop, ended: written.then(() => undefined, messageOf) };
  writings.set(file, writing);
  getStore().set({ unsavedFiles: [...listNoted(), file] });
  void writing.ended.then((reason) => {
    writings.delete(file);
    // A quit has given it up and noted that, which a late failure must not undo.
    if (reason && file.reason) return;
    if (reason && isEnding) return noteLoss(file, stop.signal.aborted ? CUT_OFF : reason);
    strikeOff(file);
    // The operator may have saved again what was lost before.
    if (!reason) for (const earlier of listUnsaved()) if (earlier.path === path) strikeOff(earlier);
  });
}

function noteLoss(file: UnsavedFile, reason: string): void {
  file.reason = reason;
  getStore().set({ unsavedFiles: listNoted() });
}

/** Waits until nothing is written any more, and gives up what is not complete within this time. */
export async function finishWriting(clock: Clock, limitMs: number): Promise<void> {
  let isLate = false;
  const late = pause(clock, limitMs).then(() => {
    isLate = true;
  });
  async function finish([file, writing]: [UnsavedFile, Writing]): Promise<void> {
    await Promise.race([writing.ended, late]);
    if (!isLate) return;
    writing.stop.abort();
    // What is complete by now is not lost.
    await Promise.race([writing.ended, pause(clock, CLEAN_UP_MS)]);
    if (writings.delete(file)) noteLoss(file, CUT_OFF);
  }
  // A request may write several files, one after the other.
  isEnding = true;
  while (writings.size > 0 && !isLate) await Promise.all([...writings].map(finish));
  isEnding = false;
}

/** Lists the files that are not there, or may not be: nobody has seen what became of those of an earlier process. */
export const listUnsaved = (): UnsavedFile[] => listNoted().filter((file) => !writings.has(file));

/** Finds out why a noted file is not there. Gives nothing for one that is complete after all. */
export async function findLoss(file: UnsavedFile): Promise<string | undefined> {
  const cutOff = wasCutOff(file);
  // A quit must not wait for the disk that has just failed.
  // Once the rest is removed, a later look would take an older file of that name for the lost one.
  if (!file.reason && (await cutOff)) noteLoss(file, CUT_OFF);
  return file.reason;
}

/** Whether a file is missing that an earlier process was writing. What there is of it is removed. */
async function wasCutOff({ path, unfinished }: UnsavedFile): Promise<boolean> {
  if (unfinished && (await isThere(unfinished))) {
    await rm(unfinished, { force: true }).catch(warnOf('[app] not tidied up:'));
    return true;
  }
  // The device service may add to the names of its files, and has no unfinished ones.
  const names = await readdir(dirname(path)).catch(() => []);
  return !names.some((name) => name.startsWith(unfinished ? parse(path).base : parse(path).name));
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

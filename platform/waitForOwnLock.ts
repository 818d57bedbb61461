import { readdir, readFile, readlink, stat } from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';
import { getLockAddress, type Lock, type LockOptions, waitForLock } from './locks.mjs';

/** How long the holder of a lock may take to answer before it is looked into. */
const ANSWER_MS = 1000;
/** How long the end of a process may take, between that of its own entries and that of its sockets. */
const END_MS = 100;
/** The mark of a socket that listens. */
const LISTENING = '00010000';

/**
 * Waits for a lock that belongs to this user, as `waitForLock` does. On Linux every user can take every lock, since their
 * names have no owner there. One that a stranger holds is passed over. This process goes on waiting for it, so that later
 * ones find it there as soon as the stranger has gone.
 */
export async function waitForOwnLock(key: string, options: LockOptions): Promise<Lock | undefined> {
  const waiting = waitForLock(key, options);
  const ended = waiting.then(() => false);
  const isBarred = delay(ANSWER_MS, undefined, { ref: false }).then(() => isHeldByStranger(key));
  return (await Promise.race([ended, isBarred]).catch(() => false))
    ? waitForOwnLock(`${key} beside a stranger`, options)
    : waiting;
}

async function isHeldByStranger(key: string): Promise<boolean> {
  if (process.platform !== 'linux') return false;
  const name = getLockAddress(key).replace('\0', '@');
  const socket = await findSocket(name);
  if (!socket || (await isOwn(socket))) return false;
  await delay(END_MS);
  return (await findSocket(name)) === socket && !(await isOwn(socket));
}

/** Finds the number of the socket that listens under a name. */
async function findSocket(name: string): Promise<string | undefined> {
  const sockets = (await readFile('/proc/net/unix', 'utf8')).split('\n');
  return sockets
    .map((line) => line.trim().split(/\s+/))
    .find(([, , , flags, , , , path]) => flags === LISTENING && path?.startsWith(name))?.[6];
}

/** Whether a process of this user has the socket open. */
async function isOwn(socket: string): Promise<boolean> {
  const user = process.getuid?.();
  for (const entry of await readdir('/proc')) {
    const files = `/proc/${entry}/fd`;
    if (!/^\d+$/.test(entry) || (await stat(files).catch(() => undefined))?.uid !== user) continue;
    // A process may end meanwhile, and close its files before.
    const names = await readdir(files).catch(() => []);
    const targets = await Promise.all(names.map((file) => readlink(`${files}/${file}`).catch(() => '')));
    if (targets.includes(`socket:[${socket}]`)) return true;
  }
  return false;
}

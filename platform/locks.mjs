// @ts-check
// It is no TypeScript, because starts also need it while the console is not built yet.
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rmSync, statSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { setTimeout as delay } from 'node:timers/promises';

/** What a process sends that waits for a lock. Whoever only asks whether there is a holder sends nothing. */
const WAITING = 'waiting';
const SERVED = 'served';
/** A lock that is being taken or given back can neither be held nor waited for, which lasts less than this. */
const CHANGE_MS = 10;

/**
 * A lock that this process holds.
 *
 * @typedef {object} Lock
 * @property {() => boolean} isWanted Whether another process waits for the lock.
 */

/**
 * @typedef {object} LockOptions
 * @property {AbortSignal} signal Gives the lock back, or ends the waiting for it, which then fails.
 * @property {(serve: () => void) => void} [onWaiting] Called for every process that waits for the held lock. With
 *   `serve` that one goes on without the lock.
 */

/**
 * Waits for a lock, which only one process of this machine holds at a time. Those that wait keep a connection to the
 * holder. It breaks however the holder ends, and one of them then takes the lock, so no request to a holder gets lost.
 * Resolves to nothing when the holder has served this process instead.
 *
 * @param {string} key
 * @param {LockOptions} options
 * @returns {Promise<Lock | undefined>}
 */
export async function waitForLock(key, options) {
  const address = getLockAddress(key);
  for (;;) {
    const lock = await takeLock(address, options);
    if (lock || (await isServed(address, options.signal))) return lock;
    await delay(CHANGE_MS, undefined, options);
  }
}

/**
 * Whether somebody holds this lock. The holder does not notice.
 *
 * @param {string} key
 */
export async function isLockHeld(key) {
  const socket = await reach(getLockAddress(key));
  socket?.destroy();
  return socket !== undefined;
}

/**
 * Where the holder of a lock listens.
 *
 * @param {string} key
 */
export function getLockAddress(key) {
  const name = `vesko-${createHash('sha256').update(key).digest('hex').slice(0, 24)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  return process.platform === 'linux' ? `\0${name}` : `/tmp/${name}.lock`;
}

/**
 * Takes a lock by listening on its address. Resolves to nothing when another process does.
 *
 * @param {string} address
 * @param {LockOptions} options
 * @returns {Promise<Lock | undefined>}
 */
async function takeLock(address, { signal, onWaiting }) {
  signal.throwIfAborted();
  /** @type {Set<import('node:net').Socket>} */
  const waiting = new Set();
  const server = createServer((socket) => {
    waiting.add(socket);
    socket.on('error', () => {});
    socket.once('data', () => onWaiting?.(() => socket.end(SERVED)));
    socket.once('close', () => waiting.delete(socket));
  });
  try {
    await once(server.listen(address), 'listening');
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code === 'EADDRINUSE') return undefined;
    throw error;
  }

  const release = () => {
    server.close();
    // These processes find the lock free now.
    for (const socket of waiting) socket.destroy();
  };
  if (signal.aborted) release();
  signal.throwIfAborted();
  signal.addEventListener('abort', release, { once: true });
  return { isWanted: () => waiting.size > 0 };
}

/**
 * Waits until the holder of a lock serves this process, or until the lock may be free.
 *
 * @param {string} address
 * @param {AbortSignal} signal
 */
async function isServed(address, signal) {
  const readFileNumber = () => statSync(address, { throwIfNoEntry: false })?.ino;
  const isFile = address.startsWith('/');
  const asked = isFile && readFileNumber();
  const socket = await reach(address);
  if (!socket) {
    // Only macOS keeps the socket file of a holder that was killed. Another process may have put its own there meanwhile.
    if (isFile && readFileNumber() === asked) rmSync(address, { force: true });
    return false;
  }
  const leave = () => socket.destroy();
  signal.addEventListener('abort', leave);
  let answer = '';
  socket.on('data', (data) => (answer += data));
  socket.write(WAITING);
  await new Promise((resolve) => socket.once('close', resolve));
  signal.removeEventListener('abort', leave);
  return answer === SERVED;
}

/** @param {string} address */
async function reach(address) {
  const socket = connect(address);
  try {
    await once(socket, 'connect');
    return socket.on('error', () => {});
  } catch {
    return undefined;
  }
}

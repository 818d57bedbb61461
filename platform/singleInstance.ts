import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';

/** What a second launch sends to the holder of the lock. Whoever only asks whether there is a holder sends nothing. */
const SECOND_LAUNCH = 'second launch';

/**
 * Takes the lock of an application: a listening local socket, which the system frees however its holder ends. Resolves
 * to the function that releases it, or to nothing when it is taken; its holder then learns of the second launch.
 */
export async function takeInstanceLock(key: string, onSecondLaunch: () => void): Promise<(() => void) | undefined> {
  const address = getLockAddress(key);
  const server = createServer((socket) => {
    socket.on('error', () => {});
    socket.once('data', () => {
      socket.destroy();
      onSecondLaunch();
    });
  });
  const listen = () => once(server.listen(address), 'listening');

  try {
    await listen();
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    if (await knock(address, SECOND_LAUNCH)) return undefined;
    // A lock without a holder is left over: its holder has just ended, or was killed and left its socket file.
    if (address.startsWith('/')) rmSync(address, { force: true });
    await listen();
  }
  return () => void server.close();
}

/** Whether somebody holds this lock. The holder does not notice. */
export const isLockHeld = (key: string) => knock(getLockAddress(key));

function getLockAddress(key: string): string {
  const name = `vesko-${createHash('sha256').update(key).digest('hex').slice(0, 24)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  return process.platform === 'linux' ? `\0${name}` : `/tmp/${name}.lock`;
}

async function knock(address: string, words?: string): Promise<boolean> {
  const socket = connect(address);
  try {
    await once(socket, 'connect');
    // This waits until the words are sent, but not until the holder has read them: it may be busy, or hang.
    if (words) await new Promise<void>((resolve) => socket.end(words, resolve));
    return true;
  } catch {
    return false;
  } finally {
    socket.destroy();
  }
}

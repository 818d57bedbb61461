import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';

/**
 * The lock is a listening local socket: the system frees it however its holder ends, and connecting to it tells the
 * holder of the second launch. Resolves to the function that releases it, or to nothing when it is taken.
 */
export async function takeInstanceLock(key: string, onSecondLaunch: () => void): Promise<(() => void) | undefined> {
  const address = getLockAddress(key);
  const server = createServer((socket) => {
    socket.destroy();
    onSecondLaunch();
  });
  const listen = () => once(server.listen(address), 'listening');

  try {
    await listen();
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    if (await knock(address)) return undefined;
    // Nobody is there: the holder has just ended, or it was killed and left its socket file.
    if (address.startsWith('/')) rmSync(address, { force: true });
    await listen();
  }
  return () => void server.close();
}

function getLockAddress(key: string): string {
  const name = `vesko-${createHash('sha256').update(key).digest('hex').slice(0, 24)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  return process.platform === 'linux' ? `\0${name}` : `/tmp/${name}.lock`;
}

async function knock(address: string): Promise<boolean> {
  const socket = connect(address);
  try {
    await once(socket, 'connect');
    return true;
  } catch {
    return false;
  } finally {
    socket.destroy();
  }
}

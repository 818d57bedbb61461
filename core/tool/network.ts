import { connect } from 'node:net';
import { networkInterfaces } from 'node:os';

export const getIP = () =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family }) => family === 'IPv4')
    .map(({ address }) => address);

/** Resolves when a TCP connection opens. Fails with the connection's error, or with the text "timeout". */
export function checkConnection(host: string, port: number, timeoutMs?: number): Promise<void> {
  const socket = connect({ host, port, timeout: timeoutMs || 3000 });
  return new Promise<void>((resolve, reject) => {
    socket
      .once('connect', resolve)
      .once('error', reject)
      .once('timeout', () => reject('timeout'));
  }).finally(() => socket.destroy());
}

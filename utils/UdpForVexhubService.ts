import { createSocket } from 'node:dgram';
import { appLog } from '../core/log';
import { UDP_VEXHUB_PORT } from '../core/runProfile';
import { type CancelTimer, type Clock, systemClock } from '../platform/clock';

export const UDP_HOST = '127.0.0.1';
export const RETRY_MS = 500;

export interface ProbeOptions {
  /** How long to wait for an answer; 0 waits for ever. */
  timeoutMs?: number;
  port?: number;
  clock?: Clock;
  /** Ends the probe, which then fails. */
  signal?: AbortSignal;
}

/** Waits until the device service is ready: sends "ping" until it answers "pong". */
export function UdpForVexhubService(options: ProbeOptions = {}): Promise<void> {
  const { timeoutMs = 0, port = UDP_VEXHUB_PORT, clock = systemClock, signal } = options;
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const socket = createSocket('udp4');
    let cancelPing: CancelTimer;
    let isFinished = false;

    function finish(error?: unknown): void {
      if (isFinished) return;
      isFinished = true;
      cancelPing();
      cancelTimeout?.();
      signal?.removeEventListener('abort', abort);
      socket.close();
      if (error) reject(error);
      else resolve();
    }

    function ping(): void {
      socket.send('ping', port, UDP_HOST, () => {});
      appLog.info(`UDP-发送心跳消息：${UDP_HOST}:${port}-ping`);
      cancelPing = clock.after(RETRY_MS, ping);
    }

    const abort = () => finish(signal?.reason);
    const timeOut = () => finish(new Error(`UdpForVexhubService timeout after ${timeoutMs}ms`));
    const cancelTimeout = timeoutMs > 0 ? clock.after(timeoutMs, timeOut) : undefined;
    signal?.addEventListener('abort', abort);
    appLog.info('UDP-连接');

    // A socket error is one more way of getting no answer.
    socket.on('error', () => {});
    socket.on('message', (text, sender) => {
      if (sender.address !== UDP_HOST || sender.port !== port || text.toString() !== 'pong') return;
      appLog.info(`UDP-接收心跳消息成功：${UDP_HOST}:${port}-pong`);
      finish();
    });
    ping();
  });
}

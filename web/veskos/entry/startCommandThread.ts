import { logger } from '../foundation/logging/logger';
import type { StartCommandThread } from '../worker/ConsoleWorkerBridge';

export const startCommandThread: StartCommandThread = (onMessage) => {
  const worker = new Worker(new URL('./commandThread.ts', import.meta.url), { type: 'module', name: 'commands' });
  worker.onmessage = ({ data }) => onMessage(data);
  worker.onerror = ({ message }) => logger.error('[ConsoleWorkerBridge] its thread failed', message);
  return { post: (message, ports = []) => worker.postMessage(message, ports), stop: () => worker.terminate() };
};

import { watchWorker } from '../foundation/utils/watchWorker';
import type { StartCommandThread } from '../worker/ConsoleWorkerBridge';

export const startCommandThread: StartCommandThread = (onMessage, onDeath) =>
  watchWorker(new Worker(new URL('./commandThread.ts', import.meta.url), { type: 'module', name: 'commands' }), {
    name: 'ConsoleWorkerBridge',
    onMessage,
    onDeath,
  });

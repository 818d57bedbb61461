import { rateLimit } from '../../common/rateLimit';
import { httpTraceLogger, logger } from '../foundation/logging/logger';
import { stopAll } from '../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { WorkerMessageType } from '../worker/protocol';

const BATCH_MS = 250;

/**
 * Writes the log of the command worker. A line costs as much as a request, and would compete with the request of the
 * key that it is about. So ordinary lines are written a little later, together. Gives the function that ends it.
 */
export function writeWorkerLog(bridge: ConsoleWorkerBridge): () => void {
  const waiting: string[] = [];
  const write = rateLimit(() => logger.info(waiting.splice(0).join('\n')), BATCH_MS, { leading: false });

  return stopAll(
    write.flush,
    bridge.listen((message) => {
      if (message.type === WorkerMessageType.HttpLogger) httpTraceLogger[message.payload.type](message.payload.data);
      if (message.type !== WorkerMessageType.AppLogger) return;
      if (message.payload.type === 'info') {
        waiting.push(message.payload.data);
        write();
      } else {
        write.flush();
        logger.error(message.payload.data);
      }
    }),
  );
}

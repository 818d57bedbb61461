import { logger } from '../logging/logger';

/** The page asks its workers for it now and then, and a living one sends it back at once. */
const SIGN_OF_LIFE = 'sign of life';

export const ASK_EVERY_MS = 2000;
/** So many questions in a row may stay unanswered. They are counted, because a page that stood still hears nothing. */
const MAX_UNANSWERED = 5;
/** The same before the first answer: on a busy machine a worker takes long to start. */
const MAX_UNANSWERED_AT_START = 30;

interface WorkerOptions<Message> {
  name: string;
  onMessage(message: Message): void;
  /** The worker has died, and is gone already. */
  onDeath(): void;
}

/**
 * Follows a worker of the page. A browser does not tell when one has died, for example for want of memory: its work is
 * just left undone. Gives what its owner needs of it.
 */
export function watchWorker<Message>(worker: Worker, { name, onMessage, onDeath }: WorkerOptions<Message>) {
  let unanswered = 0;
  let limit = MAX_UNANSWERED_AT_START;

  worker.onmessage = ({ data }: MessageEvent<Message | typeof SIGN_OF_LIFE>) => {
    unanswered = 0;
    limit = MAX_UNANSWERED;
    if (data !== SIGN_OF_LIFE) onMessage(data as Message);
  };
  worker.onerror = ({ message }) => {
    logger.error(`[${name}] its thread failed`, message);
    // A worker whose code could not be loaded says nothing more than that.
    if (message === undefined) unanswered = limit;
  };

  const timer = setInterval(() => {
    if (unanswered++ < limit) return worker.postMessage(SIGN_OF_LIFE);
    logger.error(`[${name}] its thread has died`);
    stop();
    onDeath();
  }, ASK_EVERY_MS);

  function stop(): void {
    clearInterval(timer);
    worker.terminate();
  }

  return { post: (message: unknown, ports: Transferable[] = []) => worker.postMessage(message, ports), stop };
}

/** The worker's side: hands on the messages of the page, and answers its questions. */
export function serveWatchedWorker(receive: (message: never, ports: readonly MessagePort[]) => void): void {
  addEventListener('message', ({ data, ports }) => {
    if (data === SIGN_OF_LIFE) postMessage(SIGN_OF_LIFE);
    else receive(data as never, ports);
  });
}

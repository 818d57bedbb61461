import { logger } from '../logging/logger';

/** The page asks its workers for it now and then, and a living one sends it back at once. */
const SIGN_OF_LIFE = 'sign of life';

export const ASK_EVERY_MS = 2000;
/** So many questions in a row may stay unanswered. They are counted, because a page that stood still hears nothing. */
const MAX_UNANSWERED = 5;
/** The longest silence before the first answer: on a busy machine a worker takes long to start. */
const START_LIMIT_MS = 60_000;

interface WorkerOptions<Message> {
  name: string;
  onMessage(message: Message): void;
  /** The worker has died, and is gone already. */
  onDeath(): void;
  /** A worker that only passes things on answers at once, and can be asked more often. */
  askEveryMs?: number;
}

/**
 * Follows a worker of the page. A browser does not tell when one has died, for example for want of memory: its work is
 * just left undone. Gives what its owner needs of it.
 */
export function watchWorker<Message>(worker: Worker, options: WorkerOptions<Message>) {
  const { name, onMessage, onDeath, askEveryMs = ASK_EVERY_MS } = options;
  let unanswered = 0;
  let limit = START_LIMIT_MS / askEveryMs;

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
  }, askEveryMs);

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

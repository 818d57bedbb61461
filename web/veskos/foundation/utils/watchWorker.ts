import { logger } from '../logging/logger';

/** The message by which the page checks that its workers are alive. A living worker sends it back at once. */
const SIGN_OF_LIFE = 'sign of life';

export const ASK_EVERY_MS = 2000;
/**
 * How many of these messages in a row may stay unanswered. They are counted instead of timed, because a page that was
 * suspended hears nothing.
 */
const MAX_UNANSWERED = 5;
/** The longest time before the first answer. On a busy machine a worker takes long to start. */
const START_LIMIT_MS = 60_000;

interface WorkerOptions<Message> {
  name: string;
  onMessage(message: Message): void;
  /** Called when the worker has died. It is already removed. */
  onDeath(): void;
  /** The time between two messages. A worker that only passes messages on answers quickly and can be asked often. */
  askEveryMs?: number;
}

/**
 * Watches a worker of the page, because a browser does not tell when one has died, for example from a lack of memory.
 * Gives the functions that the worker's owner needs.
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
    // A worker whose code could not be loaded gives an error without a message.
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

/** The worker's side of the check: it answers the page's messages, and passes all others on. */
export function serveWatchedWorker(receive: (message: never, ports: readonly MessagePort[]) => void): void {
  addEventListener('message', ({ data, ports }) => {
    if (data === SIGN_OF_LIFE) postMessage(SIGN_OF_LIFE);
    else receive(data as never, ports);
  });
}

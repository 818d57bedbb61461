import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { watchWorker } from '../../foundation/utils/watchWorker';
import type { FromRequestThread, ToRequestThread } from './serveRequests';
import { type TransferRequest, type TransferResult, transfer } from './transfer';

export type StartRequestThread = (
  onMessage: (message: FromRequestThread) => void,
  onDeath: () => void,
) => { post(message: ToRequestThread): void; stop(): void };

/**
 * How often the thread is asked for a sign of life. After five silent times it counts as dead, and only then does a
 * command that waits go on.
 */
const ASK_EVERY_MS = 500;

let post: ((message: ToRequestThread) => void) | undefined;
let lastId = 0;
const waiting = new Map<number, { isCommand: boolean; settle(result: TransferResult): void }>(); // @owner request

/**
 * Sends a request from a thread of its own. In the page each piece of an answer would wait for what is being drawn, and
 * a drag sends its next step only after the answer to the last one. While that thread is not running, the page sends.
 */
export function transferAside(given: TransferRequest): Promise<TransferResult> {
  const { signal, onUploadProgress, onDownloadProgress, ...request } = given;
  // A form has to stay in the page, because it cannot be sent to a thread.
  const mustStay = request.body instanceof FormData || onUploadProgress || onDownloadProgress;
  if (!post || mustStay || signal?.aborted) return transfer(given);

  const id = ++lastId;
  const isCommand = (request.headers['X-Method'] ?? request.method) !== 'GET';
  const send = post;
  // The caller does not wait for the thread. An answer that is already on its way no longer counts.
  const cancel = () => {
    send({ id });
    settle(id, { outcome: 'cancelled' });
  };
  send({ id, request: { ...request, url: new URL(request.url, location.href).href } });
  signal?.addEventListener('abort', cancel);
  return new Promise<TransferResult>((settle) => waiting.set(id, { isCommand, settle })).finally(() =>
    signal?.removeEventListener('abort', cancel),
  );
}

/** Starts the thread. Gives the function that ends it. */
export function startRequestThread(startThread: StartRequestThread = startWorker): () => void {
  let thread = start();

  function start() {
    const started = startThread(({ id, result }) => {
      if (result) settle(id, result);
      else post = started.post;
    }, restart);
    return started;
  }

  /** Starts a new thread in place of a dead one. Nobody knows whether the dead one's requests were carried out. */
  function restart(): void {
    leave();
    const isInDoubt = [...waiting.values()].some(({ isCommand }) => isCommand);
    if (isInDoubt) toast.alarm(formatMessage({ id: 'commands-in-doubt' }));
    for (const id of [...waiting.keys()]) settle(id, { outcome: 'broken', reason: 'the thread has died' });
    thread = start();
  }

  // When the page closes, it sends by itself, because the thread would end too early.
  addEventListener('pagehide', leave, true);
  return () => {
    removeEventListener('pagehide', leave, true);
    leave();
    thread.stop();
  };
}

function leave(): void {
  post = undefined;
}

function settle(id: number, result: TransferResult): void {
  waiting.get(id)?.settle(result);
  waiting.delete(id);
}

const startWorker: StartRequestThread = (onMessage, onDeath) =>
  watchWorker(new Worker(new URL('./requestThread.ts', import.meta.url), { type: 'module', name: 'requests' }), {
    name: 'requests',
    onMessage,
    onDeath,
    askEveryMs: ASK_EVERY_MS,
  });

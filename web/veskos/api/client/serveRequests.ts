import { type TransferRequest, type TransferResult, transfer } from './transfer';

/** The part of a request that can be sent to another thread. */
export type PlainRequest = Omit<TransferRequest, 'signal' | 'onUploadProgress' | 'onDownloadProgress'>;

/** A message to the thread. One without a request cancels the request with this id. */
export interface ToRequestThread {
  id: number;
  request?: PlainRequest;
}

/** A message from the thread. The first has no answer, and only says that the thread is running. */
export interface FromRequestThread {
  id: number;
  result?: TransferResult;
}

/** Does the work of the thread that sends the page's requests. */
export function serveRequests(post: (message: FromRequestThread) => void): (message: ToRequestThread) => void {
  const running = new Map<number, AbortController>();
  post({ id: 0 });

  return ({ id, request }) => {
    if (!request) {
      running.get(id)?.abort();
      return;
    }
    const stopper = new AbortController();
    running.set(id, stopper);
    void transfer({ ...request, signal: stopper.signal }).then((result) => {
      running.delete(id);
      post({ id, result });
    });
  };
}

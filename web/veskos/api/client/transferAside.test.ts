/*
 * Runs the page's side and the thread's side of request sending together in one process, with
 * `fetch` mocked. `startThreads` hands `startRequestThread` a factory whose threads stay silent
 * until a test calls `begin`, and can be ended with `die`. What a thread has `received` shows
 * whether a request went through it or was sent by the page itself.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { type FromRequestThread, serveRequests } from './serveRequests';
import { startRequestThread, transferAside } from './transferAside';

const REQUEST = { method: 'PUT', url: '/vesko/v1/layers/window', headers: {}, body: '[]', limitMs: 5000 };
const ANSWERED = { outcome: 'answered', status: 200, content: 'done' };

/** Starts threads in this process. Each message is copied, as it is between real ones. */
function startThreads() {
  const page = new EventTarget();
  vi.stubGlobal('location', { href: 'http://console/web/' });
  for (const name of ['addEventListener', 'removeEventListener'] as const) vi.stubGlobal(name, page[name].bind(page));
  // A new `Response` is made per call, because a body can be read only once.
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('done'));
  const threads: { begin(): void; die(): void; readonly received: unknown[] }[] = [];

  const stop = startRequestThread((onMessage, onDeath) => {
    let receive: ReturnType<typeof serveRequests> | undefined;
    const post = (message: FromRequestThread) => onMessage(structuredClone(message));
    const received: unknown[] = [];
    // `serveRequests` posts its id 0 message at once, so calling this is also what tells the page
    // that the thread runs.
    const begin = () => {
      receive = serveRequests(post);
    };
    threads.push({ begin, die: onDeath, received });
    return {
      post(message) {
        // Recorded even before `begin`, so an empty list proves that the page posted nothing.
        received.push(message);
        receive?.(structuredClone(message));
      },
      stop() {},
    };
  });
  onTestFinished(() => {
    // Stopping comes first, while the stubbed globals are still in place.
    stop();
    vi.unstubAllGlobals();
  });
  return { page, fetch, threads, newest: () => threads.at(-1) ?? expect.unreachable() };
}

/**
 * Settles only by rejecting on abort, as a real `fetch` does when it is stopped.
 */
const never = (_url: unknown, { signal }: RequestInit = {}) =>
  new Promise<Response>((_, reject) => signal?.addEventListener('abort', () => reject(new Error('aborted'))));

test('the page sends by itself until the thread runs, what no thread can take, and when it closes', async () => {
  const { page, fetch, newest } = startThreads();
  expect(await transferAside(REQUEST)).toEqual(ANSWERED);
  expect(newest().received).toEqual([]);

  newest().begin();
  expect(await transferAside(REQUEST)).toEqual(ANSWERED);
  expect(newest().received).toHaveLength(1);
  expect(fetch).toHaveBeenLastCalledWith('http://console/vesko/v1/layers/window', expect.anything());

  // A callback cannot be copied to a thread, so this request stays with the page. The count of 1
  // below covers it as well as the one after `pagehide`.
  expect(await transferAside({ ...REQUEST, onDownloadProgress() {} })).toEqual(ANSWERED);
  page.dispatchEvent(new Event('pagehide'));
  expect(await transferAside(REQUEST)).toEqual(ANSWERED);
  expect(newest().received).toHaveLength(1);
});

test('a request that is given up ends at once, and in the thread too', async () => {
  const { fetch, newest } = startThreads();
  newest().begin();
  // The thread answers nothing from now on.
  fetch.mockImplementation(() => new Promise(() => {}));
  const stopper = new AbortController();
  const result = transferAside({ ...REQUEST, signal: stopper.signal });
  stopper.abort();
  // The mocked `fetch` never settles, so this result cannot have waited for the thread.
  expect(await result).toEqual({ outcome: 'cancelled' });
  // The signal belongs to the thread's own controller, which shows that the cancelling message
  // arrived there.
  expect(fetch.mock.lastCall?.[1]?.signal?.aborted).toBe(true);
});

test('with the thread its requests break off, and the next one takes over', async () => {
  const { fetch, threads, newest } = startThreads();
  newest().begin();
  // Only the first call hangs; later ones answer `done` again.
  fetch.mockImplementationOnce(never);
  const lost = transferAside(REQUEST);
  newest().die();
  expect(await lost).toMatchObject({ outcome: 'broken' });
  expect(toastStore.getState().alarm?.text).toBe(formatMessage({ id: 'commands-in-doubt' }));

  // The replacement has not begun yet, so the page sends this one itself.
  expect(await transferAside(REQUEST)).toEqual(ANSWERED);
  newest().begin();
  expect(await transferAside(REQUEST)).toEqual(ANSWERED);
  // The lost request went to the first thread and the last one to the second; the one between
  // reached neither.
  expect(threads.map(({ received }) => received.length)).toEqual([1, 1]);
});

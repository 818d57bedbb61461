export interface TransferProgress {
  loadedBytes: number;
  /** The size of the whole. It is absent when the other side does not tell. */
  totalBytes?: number;
}

export interface TransferControls {
  signal?: AbortSignal;
  onUploadProgress?(progress: TransferProgress): void;
  onDownloadProgress?(progress: TransferProgress): void;
}

export interface TransferRequest extends TransferControls {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: string | FormData;
  /** Whether the caller wants a file. An answer that is JSON is still given as text. */
  isFile?: boolean;
  limitMs: number;
  /** The longest pause while the answer arrives. With this limit, `limitMs` holds only until the answer begins. */
  pauseLimitMs?: number;
}

export type TransferResult =
  | { outcome: 'answered'; status: number; content: string | Blob }
  | { outcome: 'cancelled' }
  | { outcome: 'timedOut'; limitMs: number }
  | { outcome: 'broken'; reason: string };

type Answer = { status: number; content: string | Blob };

/**
 * Sends one request to a server and receives the answer, within the given limits. A file is handed over whole or not at
 * all.
 */
export async function transfer(request: TransferRequest): Promise<TransferResult> {
  const { signal, limitMs, pauseLimitMs } = request;
  if (signal?.aborted) return { outcome: 'cancelled' };

  const stopper = new AbortController();
  let stoppedAs: TransferResult | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = (result: TransferResult) => {
    stoppedAs ??= result;
    stopper.abort();
  };
  const allow = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(stop, ms, { outcome: 'timedOut', limitMs: ms });
  };
  const cancel = () => stop({ outcome: 'cancelled' });

  const watched: TransferRequest = {
    ...request,
    signal: stopper.signal,
    onUploadProgress(progress) {
      if (pauseLimitMs) allow(limitMs);
      request.onUploadProgress?.(progress);
    },
    onDownloadProgress(progress) {
      if (pauseLimitMs) allow(pauseLimitMs);
      request.onDownloadProgress?.(progress);
    },
  };

  allow(limitMs);
  signal?.addEventListener('abort', cancel);
  try {
    // This goes through `XMLHttpRequest`, because only that tells how far an upload is.
    const isUpload = request.body instanceof FormData && typeof XMLHttpRequest !== 'undefined';
    const isFollowed = Boolean(pauseLimitMs || request.onDownloadProgress);
    return { outcome: 'answered', ...(await (isUpload ? upload(watched) : exchange(watched, isFollowed))) };
  } catch (error) {
    return stoppedAs ?? { outcome: 'broken', reason: String(error) };
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
}

/** The largest request that can outlive its page. The browser lets only small ones do so. */
const LARGEST_LAST_WORD = 60_000;
let isLeaving = false;
globalThis.addEventListener?.(
  'pagehide',
  () => {
    isLeaving = true;
  },
  true,
);
globalThis.addEventListener?.('pageshow', () => {
  isLeaving = false;
});

async function exchange(request: TransferRequest, isFollowed: boolean): Promise<Answer> {
  const { url, method, headers, body, signal, isFile, onDownloadProgress } = request;
  const keepalive = isLeaving && typeof body === 'string' && body.length < LARGEST_LAST_WORD;
  const response = await fetch(url, { method, headers, body, signal, keepalive });

  const totalBytes = Number(response.headers.get('Content-Length')) || undefined;
  let loadedBytes = 0;
  const counted = () =>
    new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, next) {
        loadedBytes += chunk.length;
        onDownloadProgress?.({ loadedBytes, totalBytes });
        next.enqueue(chunk);
      },
    });
  const source = isFollowed ? new Response(response.body?.pipeThrough(counted()), response) : response;

  const isJson = response.headers.get('Content-Type')?.includes('json');
  return { status: response.status, content: await (isFile && !isJson ? source.blob() : source.text()) };
}

function upload({ url, method, headers, body, signal, ...listeners }: TransferRequest): Promise<Answer> {
  const toProgress = ({ loaded, total }: ProgressEvent) => ({ loadedBytes: loaded, totalBytes: total || undefined });
  return new Promise((resolve, reject) => {
    const exchange = new XMLHttpRequest();
    exchange.open(method, url);
    for (const [name, value] of Object.entries(headers)) exchange.setRequestHeader(name, value);
    exchange.upload.onprogress = (event) => listeners.onUploadProgress?.(toProgress(event));
    exchange.onprogress = (event) => listeners.onDownloadProgress?.(toProgress(event));
    exchange.onload = () => resolve({ status: exchange.status, content: exchange.responseText });
    exchange.onloadend = () => reject(new Error('the connection broke'));
    signal?.addEventListener('abort', () => exchange.abort());
    exchange.send(body);
  });
}

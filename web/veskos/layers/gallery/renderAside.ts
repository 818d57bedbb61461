import type { PictureCut } from './renderPicture';

/** How long a picture may take to draw. A worker that has died says nothing. */
const LIMIT_MS = 60_000;

/**
 * Draws a part of a picture in a thread of its own. A large picture takes a second or more, in which the page would
 * send no command. Fails when the picture does not decode.
 */
export function renderAside(file: Blob, cut: PictureCut, signal: AbortSignal): Promise<Blob> {
  const thread = new Worker(new URL('./renderThread.ts', import.meta.url), { type: 'module', name: 'pictures' });
  const limit = AbortSignal.any([signal, AbortSignal.timeout(LIMIT_MS)]);
  return new Promise<Blob>((resolve, reject) => {
    thread.onmessage = ({ data }: MessageEvent<{ drawn?: Blob; reason?: string }>) =>
      data.drawn ? resolve(data.drawn) : reject(new Error(data.reason));
    thread.onerror = ({ message }) => reject(new Error(message));
    limit.addEventListener('abort', () => reject(limit.reason));
    thread.postMessage({ file, cut });
  }).finally(() => thread.terminate());
}

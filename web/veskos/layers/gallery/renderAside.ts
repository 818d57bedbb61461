import type { Size } from '../../../common/geometry/shapes';
import { decodeSlots, type PictureCut } from './renderPicture';

/** How long a picture may take to draw. A worker that has died says nothing. */
const LIMIT_MS = 60_000;
/** The longest side of a preview in pixels. No dialog shows more. */
const PREVIEW_SIDE = 1600;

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

/**
 * Draws a small copy of a picture for a dialog. The browser keeps each picture whole that it shows, and a few large ones
 * would take all the memory. Gives the picture itself when that does not work.
 */
export function drawPreview(file: Blob, { width, height }: Size): Promise<Blob> {
  const scale = Math.min(1, PREVIEW_SIDE / Math.max(width, height));
  const to = { width: Math.max(1, width * scale), height: Math.max(1, height * scale) };
  const cut = { from: { x: 0, y: 0, width, height }, to };
  return decodeSlots.use(() => renderAside(file, cut, new AbortController().signal)).catch(() => file);
}

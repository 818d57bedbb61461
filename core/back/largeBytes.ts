import { randomUUID } from 'node:crypto';
import type { Clock } from '../../platform/clock';
import { getStaticResourceOrigin } from '../../utils/staticResourceServer/index';
import { serveRoute } from '../../utils/staticResourceServer/shellRoutes';
import { isRecord } from '../packagedConfig';
import { BYTES_ADDRESS } from './bridgeProtocol';

const ROUTE = '/shell/bytes/';
/** The least size that leaves the bridge. Smaller arrays cross it as text, which costs less than a request. */
const LEAST_BYTES = 64 * 1024;
/** How long bytes are kept for a page. A page that was reloaded in the middle never fetches them. */
const KEPT_MS = 600_000;

/**
 * Prepares answers that hold large byte arrays. The bridge carries text in one piece, which has a limit and holds up
 * the other requests. So the answer gets a one-time address of the page server in place of the bytes.
 */
export function createLargeBytes(clock: Clock): (answer: unknown) => unknown {
  const offered = new Map<string, Uint8Array>();
  serveRoute(ROUTE, async (id) => {
    const bytes = offered.get(id);
    offered.delete(id);
    return bytes && { type: 'application/octet-stream', bytes };
  });

  function offer(bytes: Uint8Array, origin: string) {
    const id = randomUUID();
    offered.set(id, bytes);
    clock.after(KEPT_MS, () => offered.delete(id), { background: true });
    return { [BYTES_ADDRESS]: origin + ROUTE + id };
  }

  return function replaceLargeBytes(value: unknown): unknown {
    if (value instanceof Uint8Array) {
      const origin = getStaticResourceOrigin();
      return origin && value.length >= LEAST_BYTES ? offer(value, origin) : value;
    }
    if (Array.isArray(value)) return value.map(replaceLargeBytes);
    if (!isRecord(value)) return value;
    // An imported file may hold this key too. It must not choose what the page fetches, so it is left out.
    const entries = Object.entries(value).filter(([key]) => key !== BYTES_ADDRESS);
    return Object.fromEntries(entries.map(([key, item]) => [key, replaceLargeBytes(item)]));
  };
}

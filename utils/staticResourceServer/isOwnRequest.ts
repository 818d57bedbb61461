import type { IncomingMessage } from 'node:http';

/** The names of this computer. The port may be that of a tunnel, and no page can have another one under its own address. */
const OWN_HOST = /^(127(\.\d+){3}|\[::1\]|localhost)(:\d+)?$/;

/**
 * Whether a request comes from one of our own pages. Any web site that the operator visits can send requests to this
 * machine, but what the browser adds to them no page can change.
 */
export function isOwnRequest({ headers }: IncomingMessage): boolean {
  // The name of a foreign site may resolve to this machine, and its pages would then pass for ours.
  if (!OWN_HOST.test(headers.host ?? '')) return false;
  if (headers.origin !== undefined && headers.origin !== `http://${headers.host}`) return false;

  // A link, a picture or a frame is fetched without an origin. A console page that a foreign one opened would take the
  // levers of a desk or repeat its CUT.
  const site = headers['sec-fetch-site'];
  return site === undefined || site === 'same-origin' || site === 'none';
}

import type { IncomingMessage } from 'node:http';

/**
 * Any web site that the operator visits can send requests to this machine. They are told from those of our own pages
 * by what the browser adds and no page can change.
 */
export function isOwnRequest({ headers, socket }: IncomingMessage, isForService: boolean): boolean {
  // A foreign name that resolves to this machine would make the site's own origin ours.
  const hosts = [`127.0.0.1:${socket.localPort}`, `localhost:${socket.localPort}`];
  if (!hosts.includes(headers.host ?? '')) return false;
  if (headers.origin !== undefined && headers.origin !== `http://${headers.host}`) return false;

  // A picture or a frame is fetched without an origin. A link from elsewhere may open a page, and nothing else.
  const site = headers['sec-fetch-site'];
  if (site === undefined || site === 'same-origin' || site === 'none') return true;
  return !isForService && headers['sec-fetch-dest'] === 'document';
}

import type { IncomingMessage } from 'node:http';
import type { SimulatorOptions } from '../startSimulator';

/** How many ports the page server of a console may try. */
const PAGE_PORT_COUNT = 20;

const LOOPBACK = /^(localhost|127(\.\d{1,3}){3})(:\d+)?$/;

export type IsLocalRequest = ReturnType<typeof allowOwnPages>;

/**
 * Lets in the requests of tools, of the simulator's own pages and of the console's pages, and none from other pages.
 * The service lists folders and hands out files, which no web site that is open on this computer may reach.
 */
export function allowOwnPages(ports: SimulatorOptions['ports'], otherOrigins: readonly string[] = []) {
  const pagePorts = Array.from({ length: PAGE_PORT_COUNT }, (_, offset) => ports.page + offset);
  const ownPorts = [...pagePorts, ports.http, ports.https].map(String);
  const isOwnPage = ({ hostname, port, origin }: URL) =>
    otherOrigins.includes(origin) || (['127.0.0.1', 'localhost'].includes(hostname) && ownPorts.includes(port));

  /** With `isForOwnPage`, a link from elsewhere may open one of the simulator's own pages, and nothing else. */
  return ({ headers }: IncomingMessage, isForOwnPage = false): boolean => {
    const { host = '', origin, referer } = headers;
    // The name of a foreign site may resolve to this computer, and its pages would then pass for ours.
    if (!LOOPBACK.test(host)) return false;
    if (isForOwnPage && headers['sec-fetch-dest'] === 'document') return true;

    // A picture is fetched without an origin. Then the headers count that a browser writes and no page can change.
    const sender = origin ?? referer;
    const site = headers['sec-fetch-site'];
    if (sender === undefined) return site === undefined || site === 'same-origin' || site === 'none';
    return URL.canParse(sender) && (new URL(sender).host === host || isOwnPage(new URL(sender)));
  };
}

import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { text } from 'node:stream/consumers';
import { MessageChannel, type MessagePort } from 'node:worker_threads';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Logger } from '../../core/log';
import { pause, systemClock } from '../../platform/clock';
import type { TabBrowser } from '../../platform/index';
import { findRequestedFile } from './findRequestedFile';
import { isOwnRequest } from './isOwnRequest';
import type { FromPageServer, ShellAnswer, ToPageServer } from './messages';
import { answerOpening, hasPageCookie, isOpening } from './pageCookie';
import { sendAnswer, sendFile, sendText } from './sendFile';
import { createServiceProxy, isBelow, type ProxyHost, refuseUpgrade, type ServiceProxy } from './serviceProxy';
import { SHELL_PREFIX } from './shellRoutes';

export const HOST = '127.0.0.1';
/** What somebody reads who opens a page without the key. */
const REFUSAL = 'Forbidden. Please open the whole address that the console has printed at its start.';
/** What a port answers that another program has, or that Windows keeps for itself. */
const TAKEN = ['EADDRINUSE', 'EACCES'];

export const PICTURE_PREFIX = '/service-pictures/';
const PICTURE_PATH = /^[^?]+\.(png|jpe?g|bmp|pdf)(\?|$)/i;

const DISK_PICTURES = `${SHELL_PREFIX}disk-pictures/`;
/**
 * How long a picture on a disk may keep its page waiting. The browser has six connections for all requests to the shell,
 * and the pictures of a disk that does not answer would take them all, so that CUT could not be sent.
 */
const PICTURE_PAUSE_MS = 1000;
/** How long the end waits for the tabs to hear of it. */
const FAREWELL_MS = 1000;

/** What the server needs of the shell. */
interface ShellLine extends ProxyHost {
  writePageLog(level: string, lines: string): void;
  /** With `browser`, the question is about a tab. */
  ask(target: string, browser?: TabBrowser): Promise<ShellAnswer | undefined>;
  addLine(target: string, line: MessagePort): void;
}

interface PageServer {
  server: Server;
  sockets: Set<Socket>;
  /** The services that requests are passed on to, by the beginning of the address. */
  proxies: Map<string, ServiceProxy>;
  /** The lines between the documents of tabs and the shell. */
  lines: Set<WebSocket>;
}

/**
 * Serves the pages as the shell at the other end of the line says. Whatever runs here must wait for nothing: the
 * requests and reports of all pages pass through.
 */
export function runPageServer(line: MessagePort): void {
  const post = (message: FromPageServer) => line.postMessage(message);
  const log =
    (level: keyof Logger) =>
    (...values: [string, ...unknown[]]) =>
      post({ kind: 'log', level, values });
  const logger: Logger = { info: log('info'), warn: log('warn'), error: log('error') };
  const asked = new Map<number, (answer: ShellAnswer | undefined) => void>();
  let lastId = 0;
  let running: PageServer | undefined;

  const shell: ShellLine = {
    logger,
    writePageLog: (level, lines) => post({ kind: 'page-log', level, text: lines }),
    ask: (target, browser) =>
      new Promise((resolve) => {
        const id = ++lastId;
        asked.set(id, resolve);
        post({ kind: 'ask', id, target, browser });
      }),
    followFile(path, written) {
      const id = ++lastId;
      post({ kind: 'file', id, path });
      written.then(
        () => post({ kind: 'file-ended', id }),
        (error: Error) => post({ kind: 'file-ended', id, reason: error.message }),
      );
    },
    addLine: (target, added) => line.postMessage({ kind: 'line', target, line: added }, [added]),
  };

  async function start(setting: ToPageServer & { kind: 'start' }): Promise<void> {
    const { rootPath, ports } = setting;
    for (const port of ports) {
      const candidate = createPageServer(setting, shell);
      try {
        await once(candidate.server.listen(port, HOST), 'listening');
        running = candidate;
        logger.info(`[static-resource-server] listening on http://${HOST}:${port}, root: ${rootPath}`);
        return post({ kind: 'listening', port });
      } catch (error) {
        if (!TAKEN.includes((error as NodeJS.ErrnoException).code ?? '')) throw error;
        logger.warn(`[static-resource-server] port ${port} is in use`);
      }
    }
    throw new Error(`[static-resource-server] no available port from ${Math.min(...ports)}`);
  }

  async function stop(): Promise<void> {
    const told = [...(running?.lines ?? [])].map((tab) => once(tab, 'close'));
    await Promise.race([Promise.all(told), pause(systemClock, FAREWELL_MS)]);
    const closed = running && once(running.server.close(), 'close');
    // An open WebSocket or a request that the service never answers would hold the server for ever.
    for (const socket of running?.sockets ?? []) socket.destroy();
    await closed;
    post({ kind: 'stopped' });
    line.close();
  }

  line.on('message', (message: ToPageServer) => {
    if (message.kind === 'start') start(message).catch((error) => post({ kind: 'failed', error }));
    else if (message.kind === 'stop') void stop();
    else if (message.kind === 'answer') {
      asked.get(message.id)?.(message.answer);
      asked.delete(message.id);
    } else running?.proxies.set(message.prefix, createServiceProxy(message.baseUrl, shell, message.ownPrefix));
  });
}

/** How a browser fetches what a page shows. Devices and imported files name such addresses too. */
const SHOWING_MODES = ['no-cors', 'navigate'];

/** Whether a request goes to a service. At its root a service has more than pages may reach, and commands are for scripts. */
const isPassedOn = (prefix: string, { url, method, headers }: IncomingMessage) =>
  isBelow(prefix, url) &&
  (prefix === PICTURE_PREFIX
    ? method === 'GET' && PICTURE_PATH.test(url ?? '')
    : !SHOWING_MODES.includes(String(headers['sec-fetch-mode'])));

/** Whether a request brings log lines. The threads of the pages have this address built in. */
const isLogRequest = ({ method, url }: IncomingMessage) => method === 'POST' && url === '/shell-log';

function createPageServer(
  { rootPath, cookie, tabPath }: ToPageServer & { kind: 'start' },
  shell: ShellLine,
): PageServer {
  // There is no time limit on requests, since an upgrade package takes as long as it takes.
  const server = createServer({ requestTimeout: 0 });
  const sockets: PageServer['sockets'] = new Set();
  const proxies: PageServer['proxies'] = new Map();
  const tabLines = new WebSocketServer({ noServer: true, maxPayload: 2 ** 29 });
  const serveFile = createRequestHandler(rootPath, shell.logger, tabPath !== undefined);
  const getProxy = (request: IncomingMessage) => [...proxies].find(([prefix]) => isPassedOn(prefix, request))?.[1];

  /** The lines of the documents in tabs that count. Below them these reach the services. */
  let documentLines: string[] = [];
  /** Takes the line off an address. One that no longer counts stays, and the host of the tabs refuses it. */
  function dropLine(request: IncomingMessage): void {
    const { url = '' } = request;
    const line = documentLines.find((one) => url.startsWith(`${one}/`));
    if (line) request.url = url.slice(line.length);
  }

  const isAboutTab = ({ url, headers }: IncomingMessage) =>
    tabPath !== undefined && (url?.startsWith(tabPath) || headers['sec-fetch-dest'] === 'document');
  async function askShell(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { url = '', headers } = request;
    // A browser that loads ahead of its user must take no window over.
    if (headers['sec-purpose']) return sendText(response, 503, 'Not ahead of time');
    const browser = { host: headers.host ?? '', language: /^[\w-]+/.exec(headers['accept-language'] ?? '')?.[0] };
    const answer = await shell.ask(url, isAboutTab(request) ? browser : undefined);
    if (answer && 'script' in answer) {
      documentLines = answer.lines;
      await serveFile(request, response, answer.script);
    } else await sendAnswer(response, answer);
  }

  const mayEnter = (request: IncomingMessage) => isOwnRequest(request) && hasPageCookie(request, cookie);

  server.on('connection', (socket) => {
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket));
  });
  server.on('request', (request, response) => {
    dropLine(request);
    const { url = '', method } = request;
    if (tabPath && isOpening(request, cookie)) return answerOpening(response, cookie);
    if (!mayEnter(request)) return sendText(response, 403, REFUSAL);
    const proxy = getProxy(request);
    if (isLogRequest(request)) void takeLogLines(request, response, shell);
    else if (isAboutTab(request)) void askShell(request, response);
    else if (url.startsWith(SHELL_PREFIX) && method === 'GET') {
      if (url.startsWith(DISK_PICTURES)) response.setTimeout(PICTURE_PAUSE_MS, () => response.destroy());
      void askShell(request, response);
    } else (proxy?.passRequest ?? serveFile)(request, response);
  });
  server.on('upgrade', (request, socket, head) => {
    dropLine(request);
    socket.on('error', () => socket.destroy());
    const proxy = getProxy(request);
    if (!mayEnter(request)) refuseUpgrade(socket, 403);
    else if (proxy) proxy.passUpgrade(request, socket, head);
    else if (isAboutTab(request)) {
      tabLines.handleUpgrade(request, socket, head, (tab) => shell.addLine(request.url ?? '', openLine(tab)));
    } else refuseUpgrade(socket, 404);
  });
  return { server, sockets, proxies, lines: tabLines.clients };
}

/** Joins the socket of a tab with a line to the shell, and gives the shell's end of that. */
function openLine(tab: WebSocket): MessagePort {
  const { port1, port2 } = new MessageChannel();
  port1.on('message', (text: string) => tab.send(text));
  port1.on('close', () => tab.close());
  tab.on('error', () => {});
  tab.on('message', (data) => port1.postMessage(String(data)));
  tab.on('close', (code) => {
    port1.postMessage(code);
    port1.close();
  });
  return port2;
}

/** Takes the log lines of a page's own threads, which have no bridge. Their page must not wait for them. */
async function takeLogLines(request: IncomingMessage, response: ServerResponse, shell: ShellLine): Promise<void> {
  try {
    shell.writePageLog(String(request.headers['x-log-level']), await text(request));
    response.writeHead(204).end();
  } catch {
    // The page has gone while it was sending its lines.
    response.destroy();
  }
}

function createRequestHandler(rootPath: string, logger: Logger, isForTabs: boolean) {
  return async (request: IncomingMessage, response: ServerResponse, script?: string): Promise<void> => {
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      return sendText(response, 405, 'Method not allowed', { Allow: 'GET, HEAD' });
    }
    try {
      const referer = String(request.headers.referer ?? request.headers.referrer ?? '');
      const path = await findRequestedFile(rootPath, request.url ?? '/', referer);
      if (path) await sendFile(request, response, { rootPath, path, script, isForTabs });
      else sendText(response, 404, 'Not found');
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ERR_STREAM_PREMATURE_CLOSE') return;
      logger.error('[static-resource-server] read failed:', error);
      // Once the head has been sent, only the broken connection can tell the page.
      if (!response.headersSent) sendText(response, 500, 'Internal server error');
    }
  };
}

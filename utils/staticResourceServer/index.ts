import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { Logger } from '../../core/log';
import { getAppRoot } from '../../core/packagedPath';
import { DEFAULT_PORT } from '../../core/runProfile';
import type { PageCookie } from '../../platform/index';
import { findRequestedFile } from './findRequestedFile';
import { isOwnRequest } from './isOwnRequest';
import { answerOpening, hasPageCookie, isOpening } from './pageKey';
import { sendFile, sendText } from './sendFile';
import { createServiceProxy, isBelow, refuseUpgrade, type ServiceProxy } from './serviceProxy';
import { findShellRoute } from './shellRoutes';
import { isLogRequest, takeLogLines } from './takeLogLines';

const HOST = '127.0.0.1';
export const MAX_PORT_ATTEMPTS = 20;

export interface StaticResourceServer {
  origin: string;
  port: number;
  rootPath: string;
  server: Server;
}

interface Running extends StaticResourceServer {
  logger: Logger;
  sockets: Set<Socket>;
  /** The services that requests are passed on to, by the beginning of the address. */
  proxies: Map<string, ServiceProxy>;
}

let running: Running | undefined;
let pendingStart: Promise<Running> | undefined;

export interface PageServerOptions {
  /** Whoever has this cookie may open pages and reach the services. */
  cookie: PageCookie;
  rootPath?: string;
  logger?: Logger;
  /** The first port of the range. */
  port?: number;
  /** The place in the range where the search for a free port begins. */
  place?: number;
}

/** Serves the pages on the first free port of the range. Callers share one start and one server. */
export function startStaticResourceServer(options: PageServerOptions): Promise<StaticResourceServer> {
  const { rootPath = getAppRoot(), logger = console, port = DEFAULT_PORT, place = 0 } = options;
  pendingStart ??= listenInRange({ ...options, rootPath, logger, port, place }).then(
    (started) => (running = started),
    (error) => {
      pendingStart = undefined;
      throw error;
    },
  );
  return pendingStart;
}

export const getStaticResourceServer = (): StaticResourceServer | undefined => running;
export const getStaticResourceOrigin = () => running?.origin ?? '';

/** Passes everything under "/vesko/v1/" on to the device service at this address, from now on. */
export function registerLocalHttpApiRedirect(serviceBaseUrl: string): void {
  passOn('/vesko/v1/', serviceBaseUrl);
}

/** Passes requests on to the service of the on-screen keyboard. Only a hardware console has one. */
export function registerKeyboardService(baseUrl: string): void {
  passOn('/keyboard/', baseUrl);
}

/** Passes requests on to the system of the factory, whose address stands in a setting alone. */
export function registerFactorySystem(baseUrl: string): void {
  passOn('/factory-system/', baseUrl, '/factory-system');
}

/**
 * Passes requests on for what the device service keeps at its root: pictures, such as those of a desk's keys, and the
 * documents of the smart screen.
 */
export function registerServicePictures(baseUrl: string): void {
  passOn(PICTURE_PREFIX, baseUrl, PICTURE_PREFIX.slice(0, -1));
}

const PICTURE_PREFIX = '/service-pictures/';
const PICTURE_PATH = /^[^?]+\.(png|jpe?g|bmp|pdf)(\?|$)/i;

function passOn(prefix: string, baseUrl: string, ownPrefix?: string): void {
  running?.proxies.set(prefix, createServiceProxy(baseUrl, running.logger, ownPrefix));
}

/** Whether a request goes to a service. At its root a service has more than pages may reach. */
const isPassedOn = (prefix: string, { url, method }: IncomingMessage) =>
  isBelow(prefix, url) && (prefix !== PICTURE_PREFIX || (method === 'GET' && PICTURE_PATH.test(url ?? '')));

export async function stopStaticResourceServer(): Promise<void> {
  const stopped = running;
  running = undefined;
  pendingStart = undefined;
  if (!stopped) return;
  const closed = once(stopped.server.close(), 'close');
  // An open WebSocket or a request that the service never answers would hold the server for ever.
  for (const socket of stopped.sockets) socket.destroy();
  await closed;
}

async function listenInRange(options: Required<PageServerOptions>): Promise<Running> {
  const { rootPath, logger, port: firstPort, place } = options;
  for (let attempt = 0; attempt < MAX_PORT_ATTEMPTS; attempt++) {
    const port = firstPort + ((place + attempt) % MAX_PORT_ATTEMPTS);
    const candidate = createPageServer(options, port);
    try {
      await once(candidate.server.listen(port, HOST), 'listening');
      logger.info(`[static-resource-server] listening on ${candidate.origin}, root: ${rootPath}`);
      return candidate;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      logger.warn(`[static-resource-server] port ${port} is in use`);
    }
  }
  throw new Error(`[static-resource-server] no available port from ${firstPort}`);
}

function createPageServer({ cookie, rootPath, logger }: Required<PageServerOptions>, port: number): Running {
  // There is no time limit on requests, since an upgrade package takes as long as it takes.
  const server = createServer({ requestTimeout: 0 });
  const state: Running = {
    origin: `http://${HOST}:${port}`,
    port,
    rootPath,
    server,
    logger,
    sockets: new Set(),
    proxies: new Map(),
  };
  const serveFile = createRequestHandler(rootPath, logger);
  const getProxy = (request: IncomingMessage) =>
    [...state.proxies].find(([prefix]) => isPassedOn(prefix, request))?.[1];

  const mayEnter = (request: IncomingMessage) => isOwnRequest(request) && hasPageCookie(request, cookie);

  server.on('connection', (socket) => {
    state.sockets.add(socket);
    socket.on('close', () => state.sockets.delete(socket));
  });
  server.on('request', (request, response) => {
    const proxy = getProxy(request);
    const route = findShellRoute(request.url);
    if (isOpening(request, cookie)) answerOpening(response, cookie);
    else if (!mayEnter(request)) sendText(response, 403, 'Forbidden');
    else if (isLogRequest(request)) void takeLogLines(request, response);
    else if (route && request.method === 'GET') route(response);
    else (proxy?.passRequest ?? serveFile)(request, response);
  });
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    const proxy = getProxy(request);
    if (!mayEnter(request)) refuseUpgrade(socket, 403);
    else if (!proxy) refuseUpgrade(socket, 404);
    else proxy.passUpgrade(request, socket, head);
  });
  return state;
}

function createRequestHandler(rootPath: string, logger: Logger) {
  return (request: IncomingMessage, response: ServerResponse): void => {
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      sendText(response, 405, 'Method not allowed', { Allow: 'GET, HEAD' });
      return;
    }
    const path = findRequestedFile(
      rootPath,
      request.url ?? '/',
      String(request.headers.referer ?? request.headers.referrer ?? ''),
    );
    if (!path) {
      sendText(response, 404, 'Not found');
      return;
    }
    sendFile(request, response, rootPath, path).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ERR_STREAM_PREMATURE_CLOSE') return;
      logger.error('[static-resource-server] read failed:', error);
      // Once the head has been sent, only the broken connection can tell the page.
      if (!response.headersSent) sendText(response, 500, 'Internal server error');
    });
  };
}

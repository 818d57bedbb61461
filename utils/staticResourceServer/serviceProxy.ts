import { once } from 'node:events';
import { readdir, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { dirname, join, parse } from 'node:path';
import { type Duplex, pipeline } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import type { Logger } from '../../core/log';
import { openRequest } from '../deviceServiceEndpoint';
import { sendText } from './sendFile';

/** The headers that describe a connection and not the request, and so are not passed on. */
const CONNECTION_HEADERS = ['connection', 'keep-alive', 'proxy-connection'];

/** What a command to write files says of them. */
type ReadPath = (command: Record<string, string>) => string | undefined;

/** The commands by which the device service writes files of the operator's, and how they name them. */
const FILE_COMMANDS: Record<string, ReadPath> = {
  'POST /vesko/v1/vexhub/project/export': ({ filePath }) => filePath,
  // The service names these files itself. Without a folder it only offers them for a download.
  'POST /vesko/v1/vexhub/video-station/key/custom/export': ({ path }) => path,
  'PUT /vesko/v1/vexhub/logexport/stream': ({ exportPath, fileName }) => `${exportPath}/${fileName}.log`,
  'PUT /vesko/v1/vexhub/software-log': ({ exportPath, productName }) => `${exportPath}/${productName}-service.log`,
};

/** Lists the logs that lie where an export writes, each with its last change. Every device adds to the name. */
async function listLogs(path: string): Promise<string[]> {
  const names = await readdir(dirname(path)).catch(() => []);
  const logs = names.filter((name) => name.startsWith(parse(path).name)).map((name) => join(dirname(path), name));
  return Promise.all(logs.map(async (log) => `${log} ${await stat(log).then(({ mtimeMs }) => mtimeMs, String)}`));
}

/** What a proxy needs of the shell. */
export interface ProxyHost {
  logger: Logger;
  /** Has a quit wait until a file is written. */
  followFile(path: string, written: Promise<void>): void;
}

export type ServiceProxy = ReturnType<typeof createServiceProxy>;

/** Whether an address begins like this, also after ".." is resolved. A service has more than pages may reach. */
export const isBelow = (prefix: string, target = '') =>
  target.startsWith(prefix) && new URL(target, 'http://127.0.0.1').pathname.startsWith(prefix);

/**
 * Passes requests and WebSockets on to a service of this computer. A redirect would lose the `Authorization` header.
 * The service does not get the beginning `ownPrefix` of an address.
 */
export function createServiceProxy(baseUrl: string, { logger, followFile }: ProxyHost, ownPrefix = '') {
  const base = new URL(baseUrl);
  const basePath = base.pathname.replace(/\/+$/, '');

  // The service gets no cookies, since one of them is the key to the pages.
  function open(request: IncomingMessage, method: string | undefined, without: string[]) {
    const address = `http://${request.headers.host}${request.url}`;
    const path = (request.url ?? '').slice(ownPrefix.length);
    logger.info(`[localHttpApiRedirect] ${method} ${address} -> ${baseUrl}${path}`);
    // Through a tunnel the page may have another address. The service knows the one at which it is served here.
    const [seen, own] = [`http://${request.headers.host}`, `http://127.0.0.1:${request.socket.localPort}`];
    const passed = omitHeaders(request.rawHeaders, ['host', 'cookie', ...without]).map((text) =>
      text === seen || text.startsWith(`${seen}/`) ? own + text.slice(seen.length) : text,
    );
    const headers = ['Host', base.host, ...passed];
    const upstream = openRequest(base, { method, path: basePath + path, headers });
    const logFailure = (error: Error) =>
      logger.error(`[localHttpApiRedirect] 请求重定向失败: ${address} ${error.message}`);
    return { upstream, logFailure };
  }

  /** Passes on a command to write a file. The reply is awaited even when the page has gone, since a quit waits for it. */
  async function passFileCommand(
    request: IncomingMessage,
    response: ServerResponse,
    readPath: ReadPath,
  ): Promise<void> {
    const { upstream, logFailure } = open(request, request.method, CONNECTION_HEADERS);
    upstream.on('error', () => {});
    async function write(command: Buffer, path = '', logs = 0): Promise<void> {
      const earlier = logs > 0 ? listLogs(path) : Promise.resolve([]);
      const [reply] = (await once(upstream.end(command), 'response')) as [IncomingMessage];
      const answer = await buffer(reply);
      response.writeHead(reply.statusCode ?? 502, omitHeaders(reply.rawHeaders, CONNECTION_HEADERS)).end(answer);
      const { code, message } = JSON.parse(String(answer));
      if (code) throw new Error(`The service refused: ${code} ${message ?? ''}`);
      if (logs === 0) return;
      // Each device writes a log of its own. When one fails, only its report says so, which reaches nobody but a page.
      const known = await earlier;
      const written = (await listLogs(path)).filter((log) => !known.includes(log));
      if (written.length < logs) throw new Error(`Only ${written.length} of ${logs} logs have come.`);
    }
    try {
      const command = await buffer(request);
      const wanted = JSON.parse(String(command));
      const path = readPath(wanted);
      const written = write(command, path, wanted.snList?.length);
      if (path) followFile(path, written);
      await written;
    } catch (error) {
      upstream.destroy();
      logFailure(error as Error);
      if (!response.headersSent) sendText(response, 502, 'The service does not answer');
    }
  }

  function passRequest(request: IncomingMessage, response: ServerResponse): void {
    const readPath = FILE_COMMANDS[`${request.method} ${request.url}`];
    if (readPath) return void passFileCommand(request, response, readPath);
    // Pages send a GET with a body as a POST that names its real method, because no browser sends such a GET.
    const isGetWithBody = request.method === 'POST' && request.headers['x-method'] === 'GET';
    const { upstream, logFailure } = isGetWithBody
      ? open(request, 'GET', [...CONNECTION_HEADERS, 'x-method'])
      : open(request, request.method, CONNECTION_HEADERS);

    upstream.on('response', (reply) => {
      // A browser would keep a picture for days, and show it when another has got its name.
      const headers = omitHeaders(reply.rawHeaders, [...CONNECTION_HEADERS, 'cache-control']);
      response.writeHead(reply.statusCode ?? 502, [...headers, 'Cache-Control', 'no-cache']);
      // A reply that breaks off breaks the page's connection too, so that half a reply never counts as a whole one.
      pipeline(reply, response, () => {});
    });
    upstream.on('error', (error) => {
      if (response.destroyed) return;
      logFailure(error);
      if (!response.headersSent) sendText(response, 502, 'The service does not answer');
    });
    // When the page gives up, the connection to the service is freed.
    response.on('close', () => response.writableFinished || upstream.destroy());
    request.pipe(upstream);
  }

  function passUpgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const { upstream, logFailure } = open(request, request.method, []);
    socket.on('close', () => upstream.destroy());
    upstream.on('upgrade', (reply, serviceSocket, serviceHead) => {
      const lines = reply.rawHeaders.map((text, index) => text + (index % 2 === 0 ? ': ' : '\r\n'));
      socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('')}\r\n`);
      socket.write(serviceHead);
      serviceSocket.setNoDelay().setTimeout(0).write(head);
      pipeline(socket, serviceSocket, socket, () => {
        socket.destroy();
        serviceSocket.destroy();
      });
    });
    upstream.on('response', (reply) => refuseUpgrade(socket, reply.resume().statusCode ?? 502));
    upstream.on('error', (error) => {
      if (socket.destroyed) return;
      logFailure(error);
      refuseUpgrade(socket, 502);
    });
    upstream.end();
  }

  return { passRequest, passUpgrade };
}

export function refuseUpgrade(socket: Duplex, status: number): void {
  socket.end(`HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`, () => socket.destroy());
}

/** The headers without these. Names and values alternate in the list, which keeps the sender's spelling and order. */
const omitHeaders = (raw: string[], names: string[]) =>
  raw.filter((_, index) => !names.includes(raw[index - (index % 2)]?.toLowerCase() ?? ''));

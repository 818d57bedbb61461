/*
 * Takes each request through a fixed order of branches, and the first that fits answers. Map
 * scripts come before the check for local requests, so they are served to anyone; everything after
 * it has passed that check. What no earlier branch takes is either a kept file or, under the
 * service prefix, a call to the simulated service. An error thrown on the way ends in the
 * listener's `catch`, which replies 400 for a `Refusal` and 500 for the rest.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { extname } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { DESK_PAGE_POLICY, readDeskFile } from '../desk/deskPage';
import type { FileReply } from '../model/command';
import { FILE_DELAY, type Files } from '../model/machine';
import { Refusal } from '../model/Refusal';
import type { Answer, SimulatedService } from '../SimulatedService';
import { CONTROL_PREFIX, control } from './control';
import { FACTORY_PREFIX, type FactorySystem } from './FactorySystem';
import type { IsLocalRequest } from './isLocalRequest';
import { listCameras } from './listCameras';
import { readMapScript } from './mapScripts';
import type { ReportSockets } from './ReportSockets';
import { readContent } from './readContent';

const SERVICE_PREFIX = '/vesko/v1/';

const CONTENT_TYPES: Record<string, string> = {
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.bmp': 'image/bmp',
  '.gif': 'image/gif',
  '.pdf': 'application/pdf',
};

const CAMERA_LIST_PATH = '/cameras.csv';

interface ListenerTools {
  service: SimulatedService;
  sockets: ReportSockets;
  files: Files;
  factory: FactorySystem;
  isLocalRequest: IsLocalRequest;
}

/** Serves the simulated service over HTTP. On a device's own address, this names the device instead of the headers. */
export function createRequestListener(
  { service, sockets, files, factory, isLocalRequest }: ListenerTools,
  deviceAddress?: { ip: string; port: string },
): RequestListener {
  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // The base only lets a bare path be parsed; its host is not used.
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://127.0.0.1');
    const mapScript = readMapScript(pathname);
    if (mapScript) return send(response, 200, mapScript);
    const deskFile = readDeskFile(pathname);
    // For a desk file the check is looser: a browser may open it as a document from a link on
    // another site.
    if (!isLocalRequest(request, deskFile !== undefined)) {
      return send(response, 403, toJson({ message: 'only for the console' }));
    }

    // Only tools may use the switches of the simulator. A browser always tells where its request comes from.
    if (pathname.startsWith(CONTROL_PREFIX) && !request.headers.origin) {
      // `POST /simulator/faults` becomes the name `POST faults`.
      const name = `${request.method} ${pathname.slice(CONTROL_PREFIX.length)}`;
      const { body } = await readContent(request);
      // Some switches return nothing. `JSON.stringify(undefined)` gives no string, and
      // `Buffer.from` would throw on that, hence the empty object.
      return send(response, 200, toJson(control({ service, sockets, factory }, name, body) ?? {}));
    }

    if (deskFile) return send(response.setHeader('Content-Security-Policy', DESK_PAGE_POLICY), 200, deskFile);

    // The headers are set before any branch below replies, so the preflight answer and the later
    // replies both carry them.
    allowOrigin(request, response);
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    if (pathname.startsWith(FACTORY_PREFIX) && request.method === 'POST') {
      const { body } = await readContent(request);
      return send(response, 200, toJson(factory.answer(pathname.slice(FACTORY_PREFIX.length), body)));
    }
    if (pathname === CAMERA_LIST_PATH) return send(response, 200, listCameras(service.state));
    if (!pathname.startsWith(SERVICE_PREFIX)) {
      // Without the parameter `get` gives null, which `Number` turns into 0, so the file comes
      // without a noticeable delay.
      await sleep(Number(searchParams.get(FILE_DELAY)));
      return sendKeptFile(response, files, pathname);
    }

    // A page cannot send a GET with a body, so it says `x-method`. Its page server puts that right, or else this line.
    const method = request.headers['x-method'] === 'GET' ? 'GET' : request.method;
    // Extra slashes after the prefix are dropped: `GET /vesko/v1//a/b` is asked as `GET a/b`.
    // `deviceAddress` is spread after the request's headers, so its `ip` and `port` win over
    // headers of the same names.
    const answer = await service.answer({
      name: `${method} ${pathname.slice(SERVICE_PREFIX.length).replace(/^\/+/, '')}`,
      query: searchParams,
      headers: { ...(request.headers as Record<string, string>), ...deviceAddress },
      ...(await readContent(request)),
    });
    sendAnswer(response, answer);
  }

  return (request, response) => {
    serve(request, response).catch((error: Error) => {
      send(response, error instanceof Refusal ? 400 : 500, toJson({ message: error.message }));
    });
  };
}

function allowOrigin({ headers }: IncomingMessage, response: ServerResponse): void {
  const echoed = {
    'Access-Control-Allow-Origin': headers.origin,
    'Access-Control-Allow-Methods': headers['access-control-request-method'],
    'Access-Control-Allow-Headers': headers['access-control-request-headers'],
  };
  // Only what the request named is echoed, so a request without an origin gets no such header.
  for (const [name, value] of Object.entries(echoed)) if (value) response.setHeader(name, value);
}

function sendKeptFile(response: ServerResponse, files: Files, pathname: string): void {
  // Behind the path of a file stands the name under which it is to be saved.
  const bytes = files.read(pathname.replace(/^\/+/, '').split('/', 2).join('/'));
  if (bytes)
    send(response, 200, { bytes, contentType: CONTENT_TYPES[extname(pathname)] ?? 'application/octet-stream' });
  else send(response, 404, toJson({ message: 'not found' }));
}

function sendAnswer(response: ServerResponse, answer: Answer): void {
  // Nothing is written and the connection stays open, so the client waits until one side gives up.
  if (answer === 'silence') return;
  // The connection drops before any status line is sent.
  if (answer === 'disconnect') response.destroy();
  else if ('text' in answer)
    send(response, answer.httpStatus, { bytes: Buffer.from(answer.text), contentType: 'text/html' });
  else send(response, 200, 'bytes' in answer.reply ? answer.reply : toJson(answer.reply), answer.breaksOff);
}

function toJson(body: object): FileReply {
  return { bytes: Buffer.from(JSON.stringify(body)), contentType: 'application/json; charset=utf-8' };
}

function send(
  response: ServerResponse,
  status: number,
  { bytes, contentType }: FileReply,
  breaksOff?: 'cutOff' | 'stall',
) {
  // The length is that of the whole content even when only part of it follows, so a client can
  // tell that the rest is missing.
  response.writeHead(status, {
    'Content-Type': contentType,
    'Content-Length': bytes.length,
    'Cache-Control': 'no-store',
  });
  // When breaking off, half is written, rounded down: 500 of 1001 bytes. `cutOff` then destroys
  // the connection once they are flushed, while `stall` leaves it open without an end.
  if (!breaksOff) response.end(bytes);
  else response.write(bytes.subarray(0, bytes.length >> 1), () => breaksOff === 'cutOff' && response.destroy());
}

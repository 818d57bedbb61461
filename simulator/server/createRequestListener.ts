import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { Refusal } from '../model/endpoint';
import type { SimulatedService } from '../SimulatedService';
import { CONTROL_PREFIX, control } from './control';
import type { ReportSockets } from './ReportSockets';

const SERVICE_PREFIX = '/vesko/v1/';

/** HTTP on top of the service. On a device's own address, the address names the device instead of the headers. */
export function createRequestListener(
  service: SimulatedService,
  sockets: ReportSockets,
  deviceAddress?: { ip: string; port: string },
): RequestListener {
  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method = 'GET' } = request;
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://127.0.0.1');

    // The switches of the simulator are for tools. A browser always tells where its request comes from.
    if (pathname.startsWith(CONTROL_PREFIX) && !request.headers.origin) {
      const name = `${method} ${pathname.slice(CONTROL_PREFIX.length)}`;
      return sendJson(response, 200, control(service, sockets, name, await readBody(request)) ?? {});
    }
    if (!pathname.startsWith(SERVICE_PREFIX)) return sendJson(response, 404, { message: 'not found' });

    allowOrigin(request, response);
    if (method === 'OPTIONS') return void response.writeHead(204).end();
    const answer = await service.answer({
      method,
      path: pathname.slice(SERVICE_PREFIX.length).replace(/^\/+/, ''),
      query: Object.fromEntries(searchParams),
      headers: { ...(request.headers as Record<string, string>), ...deviceAddress },
      body: await readBody(request),
    });

    if (answer === 'silence') return;
    if (answer === 'disconnect') response.destroy();
    else if ('reply' in answer) sendJson(response, 200, answer.reply);
    else sendJson(response, answer.httpStatus, { message: 'injected fault' });
  }

  return (request, response) => {
    serve(request, response).catch((error: Error) => {
      sendJson(response, error instanceof Refusal ? 400 : 500, { message: error.message });
    });
  };
}

/** A body that is no JSON counts as none; an endpoint that needs one refuses the request. */
async function readBody(request: IncomingMessage): Promise<unknown> {
  const body = await text(request);
  try {
    return JSON.parse(body);
  } catch {
    return undefined;
  }
}

function allowOrigin({ headers }: IncomingMessage, response: ServerResponse): void {
  const echoed = {
    'Access-Control-Allow-Origin': headers.origin,
    'Access-Control-Allow-Methods': headers['access-control-request-method'],
    'Access-Control-Allow-Headers': headers['access-control-request-headers'],
  };
  for (const [name, value] of Object.entries(echoed)) if (value) response.setHeader(name, value);
}

function sendJson(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' });
  response.end(JSON.stringify(body));
}

import { openReply } from '../changes/openReply';
import 'fake-indexeddb/auto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { LONG_REQUEST_TIMEOUT } from '../../foundation/config/requestConstants';
import { ConfigManage, cfg, SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { httpTraceLogger } from '../../foundation/logging/logger';
import { LocaleId } from '../../foundation/messages/localeId';
import { DBManager } from '../../foundation/storage/dbManager';
import * as pendingLoading from '../loading/pendingLoading';
import { absoluteUrlClient, request, SILENCE_LIMIT_MS } from './httpClients';
import { send } from './send';

const A = { sn: 'A', ip: '10.0.0.1', port: 8088, protocol: 'http', token: 'token-a' };
const B = { sn: 'B', ip: '10.0.0.2', port: 8088, protocol: 'https', token: 'token-b' };
const SUMMARY = { method: 'GET', path: 'node/summary' };
const LAYERS = [{ layerId: 1, sn: 'B' }];

type Respond = (response: ServerResponse) => void;
const reply =
  (body: object): Respond =>
  (response) =>
    response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
const never: Respond = () => {};
const begin = (response: ServerResponse, then?: () => void) =>
  response.writeHead(200, { 'Content-Length': 10 }).write('{"code":', then);

/** Starts a service that notes what arrives, and a page that is inside device A. */
async function serve(respond: Respond = reply({ code: 0 })) {
  const arrived: (Pick<IncomingMessage, 'method' | 'url' | 'headers'> & { body: string })[] = [];
  const server = createServer(async (message, response) => {
    const { method, url, headers } = message;
    arrived.push({ method, url, headers, body: await text(message) });
    respond(response);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => server.close().closeAllConnections());

  const config = ConfigManage.getInstance();
  config.setConfig({ ...cfg, httpURL: `http://127.0.0.1:${(server.address() as AddressInfo).port}` });
  config.setInitLang(LocaleId.enUS);
  onTestFinished(registerDeviceDirectory({ getCurrentDevice: () => A, listDevices: () => [A, B] }));

  const toasts: string[] = [];
  onTestFinished(toastStore.subscribe(({ newest }) => toasts.push(newest?.text ?? '')));
  const lines: string[] = [];
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(httpTraceLogger, level).mockImplementation((...line) => lines.push(JSON.stringify(line)));
  }
  return { arrived, toasts, lines };
}

describe('headers', () => {
  const OF_A = { ip: A.ip, port: '8088', protocol: 'http', authorization: A.token };
  const OF_B = { ip: B.ip, port: '8088', protocol: 'https', authorization: B.token };

  test.for([
    ['nothing', {}, { ...OF_A, seq: '0', timeout: '6000', clienttype: '0', 'x-client-type': 'pc', source: SOURCE_ID }],
    ['an address and a number', { ...B, seq: 17 }, { ...OF_B, seq: '17', sn: undefined }],
    ['a serial number', { sn: 'B', timeoutMs: 5000 }, { ...OF_B, timeout: '5000', sn: undefined }],
    ['only an address', { ip: B.ip, isLoading: true }, { ip: B.ip, authorization: undefined, isloading: undefined }],
    ['further headers', { headers: { Proxy: 1 } }, { ...OF_A, proxy: '1' }],
    ['no time-out', { timeoutMs: 0 }, { timeout: undefined }],
    ['the light client', { client: 'whitelistApiClient' }, { ip: undefined, seq: undefined, source: SOURCE_ID }],
  ] as const)('given %s', async ([, options, expected]) => {
    const { arrived } = await serve();
    await send('GET node/list-detail', {}, options);
    expect(Object.keys(expected).map((name) => arrived[0]?.headers[name])).toEqual(Object.values(expected));
  });

  test('a virtual device is reached on this computer, unless it has the port of a real one', async () => {
    const { arrived } = await serve();
    await DBManager.getInstance().setItem('virtualDevice', [{ ip: B.ip }]);
    for (const port of [9000, '8088']) await send('GET node/summary', {}, { ...B, port });
    expect(arrived.map(({ headers }) => headers.ip)).toEqual(['127.0.0.1', B.ip]);
  });

  test('a complete address gets the token of the device only at the device service', async () => {
    const { arrived } = await serve();
    const path = `${ConfigManage.getCfg()?.httpURL}/files/a.json`;
    await absoluteUrlClient.request({ method: 'GET', path });
    ConfigManage.getInstance().setConfig({ ...cfg, httpURL: 'http://10.0.0.9' });
    await absoluteUrlClient.request({ method: 'GET', path });
    expect(arrived.map(({ url, headers }) => [url, headers.authorization, headers.timeout])).toEqual([
      ['/files/a.json', A.token, '60000'],
      ['/files/a.json', undefined, '60000'],
    ]);
  });

  test("a request to a device reaches the one that is named or none, and never with another's token", async () => {
    const { arrived } = await serve();
    const unsent = [{}, { ip: '', port: 8088 }, { ip: B.ip }, { sn: 'gone' }, { sn: undefined }];
    for (const options of unsent) expect(openReply(await send('DELETE layers', LAYERS, options)).code).toBe(500);
    await send('DELETE layers', LAYERS, { ...B, token: '' });
    expect(arrived).toMatchObject([{ method: 'DELETE', headers: { ip: B.ip, authorization: '' } }]);
  });
});

test('content travels as a query, a body or a form, as the endpoint has it', async () => {
  const { arrived } = await serve();
  const device = { sn: 'B' };
  await send('PUT vexhub/correction/screen', { screenId: 7 }, device);
  await send('POST font/upload', { file: new File(['bytes'], 'a.ttf'), ids: [{ id: 1 }], name: 'A' }, device);
  await send('POST vexhub/cabinet/upgrade', { query: { sn: 'B' }, form: { file: [new Blob(['x']), new Blob(['y'])] } });
  expect(arrived).toMatchObject([
    { url: '/vesko/v1/vexhub/correction/screen?screenId=7', body: '' },
    { body: expect.stringMatching(/filename="a.ttf"[\s\S]*bytes[\s\S]*"ids"\s*\[\{"id":1\}\][\s\S]*"name"\s*A\s/) },
    {
      url: '/vesko/v1/vexhub/cabinet/upgrade?sn=B',
      body: expect.stringMatching(/name="file"[\s\S]*x[\s\S]*name="file"[\s\S]*y/),
    },
  ]);
});

test('a query repeats the name of a list, a GET with a body goes in disguise, a form gets its boundary', async () => {
  const { arrived } = await serve();
  const form = new FormData();
  form.set('file', new Blob(['bytes']));
  await request('apiClient', { ...SUMMARY, query: { guid: ['a&b', 'c'], gap: undefined, zero: 0 } });
  await request('apiClient', { ...SUMMARY, body: ['a'] });
  await request('apiClient', {
    ...SUMMARY,
    method: 'PUT',
    body: form,
    headers: { 'Content-Type': 'multipart/form-data' },
  });
  expect(arrived).toMatchObject([
    { url: '/vesko/v1/node/summary?guid=a%26b&guid=c&zero=0' },
    { method: 'POST', headers: { 'x-method': 'GET', 'content-type': 'application/json' }, body: '["a"]' },
    { headers: { 'content-type': expect.stringContaining('boundary=') }, body: expect.stringContaining('bytes') },
  ]);
});

test('a request that the operator must wait for is known until its answer or its failure', async () => {
  const added = vi.spyOn(pendingLoading, 'addPendingLoading');
  const removed = vi.spyOn(pendingLoading, 'removePendingLoading');
  await serve(never);
  await send('GET node/summary', {}, { ...A, timeoutMs: 50 });
  expect(added).not.toHaveBeenCalled();
  const answered = send('GET node/summary', {}, { ...A, timeoutMs: 50, isLoading: true });
  expect(added).toHaveBeenCalledExactlyOnceWith(expect.any(String), expect.any(Number));
  expect(removed).not.toHaveBeenCalled();
  await answered;
  expect(removed).toHaveBeenCalledExactlyOnceWith(added.mock.calls[0]?.[0]);
});

describe('a bad answer', () => {
  test.for<[string, Respond]>([
    ['status 404', (response) => response.writeHead(404).end('{"code":0}')],
    ['no JSON', (response) => response.end('<html>')],
    ['no record', (response) => response.end('null')],
    ['nothing', (response) => response.end()],
    ['a broken connection', (response) => response.destroy()],
    ['half an answer', (response) => begin(response, () => response.destroy())],
    ['half an answer, then silence', (response) => begin(response)],
    ['silence', never],
  ])('%s becomes code 500', async ([, respond]) => {
    await serve(respond);
    expect(await send('GET node/summary', {}, { ...A, timeoutMs: 200 })).toMatchObject({ code: 500, data: '' });
  });

  test('a body that cannot be written becomes code 500 too', async () => {
    await serve();
    const body: unknown[] = [];
    body.push(body);
    expect((await request('apiClient', { method: 'PUT', path: 'node/general', body })).code).toBe(500);
  });

  test('a cancelled request has code 600, and one cancelled beforehand never leaves', async () => {
    const canceller = new AbortController();
    const { arrived } = await serve(() => canceller.abort());
    for (const client of ['sharedApiClient', 'apiClient'] as const) {
      expect((await send('GET node/summary', {}, { ...A, client, signal: canceller.signal })).code).toBe(600);
    }
    expect(arrived).toHaveLength(1);
  });

  test.for([
    ['never answered', never, SILENCE_LIMIT_MS],
    ['left unfinished', begin, LONG_REQUEST_TIMEOUT],
  ] as const)('a request without a time-out that is %s ends at last', async ([, respond, limitMs]) => {
    const { arrived } = await serve(respond);
    const timers = vi.spyOn(globalThis, 'setTimeout');
    const answer = send('GET node/summary', {}, { ...A, timeoutMs: 0 });
    const findTimer = () => timers.mock.calls.find(([, ms]) => ms === limitMs);
    await expect.poll(() => arrived.length > 0 && findTimer()).toBeTruthy();
    const [fire, , ...given] = findTimer() ?? [];
    fire?.(...given);
    expect((await answer).code).toBe(500);
  });
});

describe('a time-out', () => {
  test('is logged once, without the secrets of its body or headers', async () => {
    const { lines, toasts } = await serve(never);
    const body = { camera: 'Left', accounts: [{ password: 'hunter2' }] };
    await request('apiClient', { method: 'PUT', path: 'vexhub/ptz', body, timeoutMs: 50 });
    expect(lines).toEqual([
      expect.stringContaining('[HTTP_REQ]'),
      expect.stringMatching(/Left.*timeout of 50ms exceeded/),
    ]);
    expect(lines[1]).not.toMatch(/hunter2|token-a/);
    expect(toasts).toEqual([]);
  });

  test.for([
    ['node/summary', B.ip, 1, 1],
    ['node/summary', '10.9.9.9', 0, 1],
    ['system/auth/login', B.ip, 0, 0],
    ['vexhub/video-station/system/config-file', B.ip, 1, 0],
  ] as const)('of the shared client on %s at %s: %i toast, %i line', async ([path, ip, toastCount, lineCount]) => {
    const { lines, toasts } = await serve(never);
    const onTimeoutExtra = vi.fn();
    const options = { headers: { ip, port: 8088 }, timeoutMs: 50, onTimeoutExtra };
    expect((await request('sharedApiClient', { method: 'GET', path, ...options })).code).toBe(500);
    expect([toasts.length, lines.filter((line) => line.includes('ECONNABORTED')).length]).toEqual([
      toastCount,
      lineCount,
    ]);
    expect(onTimeoutExtra).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code: 'ECONNABORTED' }));
  });

  test('of the shared client does not meet an answer that began in time', async () => {
    await serve((response) => begin(response, () => setTimeout(() => response.end('0}'), 900)));
    const data = { version: '', database: { version: '' } };
    expect(await send('GET node/summary', {}, { ...A, client: 'sharedApiClient', timeoutMs: 700 })).toEqual({
      code: 0,
      data,
    });
  });

  test('does not meet a file that is still on its way', async () => {
    const startTimer = globalThis.setTimeout;
    vi.spyOn(globalThis, 'setTimeout').mockImplementation(((act: () => void, ms: number, ...given: []) =>
      startTimer(act, ms === LONG_REQUEST_TIMEOUT ? 1000 : ms, ...given)) as never);
    await serve((response) =>
      begin(response, () => {
        startTimer(() => response.write('0'), 700);
        startTimer(() => response.end('}'), 1400);
      }),
    );
    const reply = await request('apiClient', { ...SUMMARY, isFile: true });
    expect(reply).toMatchObject({ code: 0, data: expect.any(Blob) });
  });
});

test.for([
  ['vexhub/screen/cabinet-rotation', 'busy-33', [expect.stringContaining('rotating cabinets')]],
  ['interface/internal-source/info', 'busy-33', [expect.stringContaining('applying internal source')]],
  ['vexhub/bcp', 'busy-1', [expect.stringContaining('importing')]],
  ['vexhub/bcp', 'busy-33', []],
  ['vexhub/bcp', undefined, []],
  ['layers/window', 'busy-33', []],
] as const)(
  'code 8257 on %s with the message %s reaches the caller, with the tip %j',
  async ([path, message, tips]) => {
    const { toasts, lines } = await serve(reply({ code: 8257, message }));
    expect(await request('apiClient', { method: 'POST', path })).toEqual({ code: 8257, message });
    expect(toasts).toEqual(tips);
    expect(lines.at(-1)).toContain('[HTTP_RESP_ERROR]');
  },
);

test.for<[string, Respond, object]>([
  ['whole', (response) => response.end('0123456789'), { code: 0, data: { size: 10 } }],
  ['refused', reply({ code: 8210 }), { code: 8210 }],
  ['cut short', (response) => begin(response, () => response.destroy()), { code: 500, data: '' }],
])('a download that is %s gives a file only when all of it came', async ([kind, respond, expected]) => {
  await serve(respond);
  const onDownloadProgress = vi.fn();
  expect(await request('apiClient', { ...SUMMARY, isFile: true, onDownloadProgress })).toMatchObject(expected);
  if (kind === 'whole') expect(onDownloadProgress).toHaveBeenLastCalledWith({ loadedBytes: 10, totalBytes: 10 });
});

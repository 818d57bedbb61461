import { expect, onTestFinished, test, vi } from 'vitest';
import { recordRequests, WORKER_INIT, workerDevice } from '../../../tests/support/commandWorker';
import { failedReply, unansweredReply } from '../api/client/serviceReply';
import type { EndpointName } from '../api/contract/index';
import { BizDataModel } from './businessModel';
import {
  ABORT_MARGIN_MS,
  type FetchOptions,
  WebWorkerFetch,
  WORKER_FETCH_TIMEOUT_MS,
  type WorkerRequestHeaders,
} from './httpClient';
import { type FromCommandWorker, WorkerMessageType } from './protocol';

/** The service answers it, and says in its reply what is bound. */
const NAME = 'POST vexhub/video-station/midi/binding';

function startClient({ isStarted = true, current = 'A' } = {}) {
  const posted: FromCommandWorker[] = [];
  const model = new BizDataModel((message) => posted.push(message));
  model.setDeviceList([
    workerDevice('A'),
    workerDevice('C', { authorization: undefined }),
    workerDevice('V', { isVirtual: true, port: 9000 }),
  ]);
  model.setDevice(model.getDeviceInfo(current));
  const client = new WebWorkerFetch(model);
  if (isStarted) client.init(WORKER_INIT);
  const readLines = () => posted.flatMap((one) => (one.type === WorkerMessageType.HttpLogger ? one.payload : []));
  return { client, posted, readLines, service: recordRequests() };
}

test.for<[string, string, FetchOptions<typeof NAME>, (string | undefined)[]]>([
  ['no device', 'A', { timeout: 0 }, ['ip-A', '8088', 'token-A']],
  ['no device while one without a token is open', 'C', {}, ['ip-C', '8088', undefined]],
  ['no device while a virtual one is open', 'V', {}, ['127.0.0.1', '9000', 'token-V']],
  ['the open device', 'A', { headers: { ip: 'ip-A', port: 8088 } }, ['ip-A', '8088', 'token-A']],
  ['another device', 'A', { headers: { ip: 'ip-B', port: 8088 } }, ['ip-B', '8088', undefined]],
  ['another with its token', 'A', { headers: { ip: 'B', port: 1, authorization: 'own' } }, ['B', '1', 'own']],
  ['an address alone', 'A', { headers: { ip: 'elsewhere' } }, ['elsewhere', undefined, undefined]],
])('a request that names %s', async ([, current, options, expected]) => {
  const { client, service } = startClient({ current });
  await client.send(NAME, options);
  const { ip, port, Authorization, ...others } = service.requests[0]?.headers ?? {};
  expect([ip, port, Authorization]).toEqual(expected);
  expect(others).toEqual({
    'Cache-Control': 'no-cache',
    'Content-Type': 'application/json',
    'X-Client-Type': 'pc',
    ClientType: '0',
    Requestid: expect.stringMatching(/^[\da-f-]{36}$/),
    Source: 'page',
    protocol: 'http',
    seq: '1',
    timeout: '5000',
  });
});

test('nothing leaves before the start', async () => {
  const { client, service } = startClient({ isStarted: false });
  expect(await client.send(NAME)).toMatchObject({ message: expect.stringContaining('not initialized') });
  expect(service.requests).toEqual([]);
});

test.for<[string, EndpointName, WorkerRequestHeaders?]>([
  ['for a device that has no address', NAME, { ip: '', port: 8088 }],
  ['that a device answers and none is named', 'POST node/factory-reset'],
  ['that a device answers and half an address is named', 'POST node/factory-reset', { ip: 'ip-A' }],
])('nothing leaves for a request %s', async ([, name, headers]) => {
  const { client, service, posted } = startClient();
  // What never left cannot have been done.
  expect(await client.send(name, { headers })).toEqual(failedReply('Error: device address unknown'));
  expect([service.requests, posted.map(({ type }) => type)]).toEqual([[], [WorkerMessageType.HttpLogger]]);
});

/** What the service says when it says nothing. */
const HEARD = { code: 0, data: { attributes: [] } };

test.for([
  ['a success', 200, '{"code":0}', HEARD, 'info'],
  ['a success with a code in text', 200, '{"code":"0"}', HEARD, 'info'],
  ['a refusal', 200, '{"code":8257}', { code: 8257 }, 'error'],
  ['an empty failure', 500, '', failedReply(), 'error'],
  ['no JSON', 200, '<html>', failedReply(), 'error'],
] as const)('an answer that is %s', async ([, status, text, expected, level]) => {
  const { client, service, readLines } = startClient();
  service.reply = async () => new Response(text, { status });
  expect(await client.send(NAME)).toEqual(expected);
  expect(readLines()).toEqual([
    { type: 'info', data: expect.stringMatching(/^\[REQ]\[<ip-A:8088><Requestid:.+><POST><vexhub\/.+><seq:1>]$/) },
    { type: level, data: expect.stringContaining(`[RESP][<ip-A><${status}>`) },
  ]);
});

test('a service that never answers is given up', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { client, service } = startClient();
  service.reply = (signal) => new Promise((_, reject) => signal.addEventListener('abort', reject));
  const reply = client.send('POST vexhub/preset/delete', { timeout: WORKER_FETCH_TIMEOUT_MS });
  await vi.advanceTimersByTimeAsync(WORKER_FETCH_TIMEOUT_MS + ABORT_MARGIN_MS);
  expect(await reply).toEqual(unansweredReply());
});

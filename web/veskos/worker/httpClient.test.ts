import { expect, onTestFinished, test, vi } from 'vitest';
import { recordRequests, WORKER_INIT, workerDevice } from '../../../tests/support/commandWorker';
import { failedReply, unansweredReply } from '../api/client/serviceReply';
import { BizDataModel } from './businessModel';
import { ABORT_MARGIN_MS, type FetchOptions, WebWorkerFetch, WORKER_FETCH_TIMEOUT_MS } from './httpClient';
import { type FromCommandWorker, WorkerMessageType } from './protocol';

const NAME = 'GET node/summary';

function startClient(isStarted = true) {
  const posted: FromCommandWorker[] = [];
  const model = new BizDataModel((message) => posted.push(message));
  model.setDeviceList([
    workerDevice('A'),
    workerDevice('B'),
    workerDevice('C', { authorization: undefined }),
    workerDevice('V', { isVirtual: true, port: 9000 }),
  ]);
  model.setDevice(model.getDeviceInfo('A'));
  const client = new WebWorkerFetch(model);
  if (isStarted) client.init(WORKER_INIT);
  const readLines = () => posted.flatMap((one) => (one.type === WorkerMessageType.HttpLogger ? one.payload : []));
  return { client, posted, readLines, service: recordRequests() };
}

test.for<[string, FetchOptions<typeof NAME>, (string | undefined)[]]>([
  ['no device', { timeout: 0 }, ['ip-A', '8088', 'token-A']],
  ['another device', { sn: 'B' }, ['ip-B', '8088', 'token-B']],
  ['a device without a token', { sn: 'C' }, ['ip-C', '8088', undefined]],
  ['a virtual device', { sn: 'V' }, ['127.0.0.1', '9000', 'token-V']],
  ['an address alone', { headers: { ip: 'elsewhere' } }, ['elsewhere', undefined, undefined]],
])('a request that names %s', async ([, options, expected]) => {
  const { client, service } = startClient();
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
    timeout: '3000',
  });
});

test('nothing leaves before the start, or for a device that is not listed', async () => {
  const { client, service, posted } = startClient(false);
  expect(await client.send(NAME)).toMatchObject({ message: expect.stringContaining('not initialized') });
  client.init(WORKER_INIT);
  const reply = await client.send(NAME, { sn: 'gone' });
  // What never left cannot have been done.
  expect(reply).toEqual(failedReply('Error: device address unknown'));
  expect([service.requests, posted.map(({ type }) => type)]).toEqual([[], Array(2).fill(WorkerMessageType.HttpLogger)]);
});

/** What a device says of itself when it says nothing. */
const HEARD = { code: 0, data: { version: '', database: { version: '' } } };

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
    { type: 'info', data: expect.stringMatching(/^\[REQ]\[<ip-A:8088><Requestid:.+><GET><node\/summary><seq:>]$/) },
    { type: level, data: expect.stringContaining(`[RESP][<ip-A><${status}>`) },
  ]);
});

test('a service that never answers is given up', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { client, service } = startClient();
  service.reply = (signal) => new Promise((_, reject) => signal.addEventListener('abort', reject));
  const reply = client.send(NAME);
  await vi.advanceTimersByTimeAsync(WORKER_FETCH_TIMEOUT_MS + ABORT_MARGIN_MS);
  expect(await reply).toEqual(unansweredReply());
});

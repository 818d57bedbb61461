import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { expect, onTestFinished, test } from 'vitest';
import { ManualClock } from '../tests/support/ManualClock';
import { closeVirtualDeviceWithRetry } from './closeVirtualDevices';

type Answer = [status: number, body?: string];

/** A virtual device that answers each request with the next entry of its list. */
async function startDevice(answers: Answer[]) {
  const requests: string[] = [];
  const server = createServer(async (request, response) => {
    requests.push(`${request.url} ${request.headers.authorization ?? ''}${await text(request)}`);
    const [status, body = '{}'] = answers.shift() ?? [500];
    response.writeHead(status).end(body);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close().closeAllConnections());
  return { requests, connectUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}` };
}

async function close(answers: Answer[]) {
  const { requests, connectUrl } = await startDevice(answers);
  const clock = new ManualClock();
  const start = clock.now();
  const setting = { clock, virtualDeviceAdminPassword: 'geheim' };
  let result: boolean | undefined;
  const closing = closeVirtualDeviceWithRetry({ sn: 'VD1', connectUrl }, 0, setting).then((closed) => {
    result = closed;
  });
  // The pauses of the clock pass at once, but the requests really take their time.
  while (result === undefined) {
    await clock.advance(100);
    await new Promise((resolve) => setTimeout(resolve, 20));
    if (clock.now() - start > 60_000) throw new Error('It never ends.');
  }
  await closing;
  return { result, requests };
}

const LOGIN: Answer = [200, '{"data":{"token":"T"}}'];

test('a device closes with the token of its login, whatever its reply says', async () => {
  const { result, requests } = await close([LOGIN, [200, '{"code":9}']]);
  expect(result).toBe(true);
  expect(requests).toEqual([
    '/vesko/v1/system/auth/login {"username":"admin","password":"Z2VoZWlt"}',
    '/vesko/v1/virtual/close T{}',
  ]);
});

test('each new attempt logs in again, and after four the device counts as open', async () => {
  expect((await close([LOGIN, [500], LOGIN, [500], LOGIN, [200]])).requests).toHaveLength(6);
  const { result, requests } = await close([[200], [200], [200], [200], LOGIN]);
  expect([result, requests.length]).toEqual([false, 4]);
});

import type { ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { beforeAll, expect, test } from 'vitest';
import { ManualClock } from '../../tests/support/ManualClock';
import { setInstallation } from '../packagedPath';
import { SerialRequest, type ToSerialWorker } from '../serialProtocol';
import { createSerialRequests } from './serialPower';

beforeAll(() => setInstallation({ isPackaged: true, resourcesPath: '/r', appRoot: '/r/app' }));

function start() {
  const clock = new ManualClock();
  const sent: ToSerialWorker[] = [];
  const worker = Object.assign(new EventEmitter(), {
    connected: true,
    send(message: ToSerialWorker, done: () => void) {
      sent.push(message);
      done();
    },
  });
  const serial = createSerialRequests({ clock, startSerialWorker: () => worker as unknown as ChildProcess });
  const reply = (index: number, data: unknown, id = sent[index]?.id) =>
    worker.emit('message', { type: sent[index]?.type, data, id });
  return { ...serial, clock, sent, worker, reply };
}

test('without a worker nothing is sent and the answer comes at once', async () => {
  const { requests, sent, closeChildProcess } = start();
  expect([await requests.handleGetComList(), await requests.handleSerialPowerStart('COM1')]).toEqual([null, false]);
  await closeChildProcess();
  expect(sent).toEqual([]);
});

test('each reply finds its own request, and a late one none', async () => {
  const { requests, clock, reply } = start();
  requests.handleInitSerialPortWorker();
  const late = requests.handleGetComList();
  await clock.advance(30_000);
  expect(await late).toBeNull();

  const [second, third] = [requests.handleGetComList(), requests.handleGetComList()];
  reply(0, 'late');
  reply(2, 'third');
  reply(1, 'second', undefined);
  expect([await second, await third]).toEqual(['second', 'third']);
});

test('a power cycle has 90 s, and quitting asks the worker to end once', async () => {
  const { requests, clock, sent, closeChildProcess, worker } = start();
  requests.handleInitSerialPortWorker();
  const cycle = requests.handleSerialPowerStart('COM1');
  await clock.advance(89_999);
  expect(sent[0]?.param).toEqual({ com: 'COM1', powerWaitTime: 60_000 });
  expect(await Promise.race([cycle, Promise.resolve('waiting')])).toBe('waiting');
  await clock.advance(1);
  expect(await cycle).toBeNull();

  await closeChildProcess();
  worker.connected = false;
  await closeChildProcess();
  expect(sent.slice(1).map(({ type }) => type)).toEqual([SerialRequest.shutDown]);
});

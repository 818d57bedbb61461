import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { setTimeout as delay } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { claimRun } from '../tests/support/isolatedRun';
import { ManualClock } from '../tests/support/ManualClock';
import { UdpForVexhubService } from './UdpForVexhubService';

test('a bounded probe pings twice, and only an exact "pong" from the service ends it', async () => {
  const port = (await claimRun()).ports.probe;
  const [service, stranger] = [createSocket('udp4'), createSocket('udp4')];
  onTestFinished(() => void [service.close(), stranger.close()]);
  await once(service.bind(port, '127.0.0.1'), 'listening');
  const pings: string[] = [];
  service.on('message', (text, sender) => {
    pings.push(text.toString());
    for (const answer of ['PONG', 'pong\n']) service.send(answer, sender.port, sender.address);
    stranger.send('pong', sender.port, sender.address);
  });

  const clock = new ManualClock();
  const outcome = UdpForVexhubService({ timeoutMs: 800, port, clock }).catch((error) => error.message);
  await clock.advance(799);
  await expect.poll(() => pings).toEqual(['ping', 'ping']);
  await delay(50);
  await clock.advance(5000);
  expect([await outcome, pings.length]).toEqual(['UdpForVexhubService timeout after 800ms', 2]);
});

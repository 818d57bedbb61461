import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { claimRun, simulate } from '../../tests/support/isolatedRun';
import type { DeskNews } from './DeskSockets';

const open = (deskUrl: string, headers: Record<string, string>) => new WebSocket(`${deskUrl}/ws`, { headers });

test('no other page can work the desk, or show it in a frame', async () => {
  const { deskUrl } = await simulate(await claimRun());
  const strangers: Record<string, string>[] = [
    { origin: 'https://example.com' },
    { origin: 'null' },
    { origin: 'http://127.0.0.1:1' },
    { origin: 'http://example.com', host: 'example.com' },
  ];
  for (const headers of strangers) await expect(once(open(deskUrl, headers), 'open')).rejects.toThrow();
  await once(open(deskUrl, { origin: new URL(deskUrl).origin }), 'open');

  expect((await fetch(deskUrl)).headers.get('content-security-policy')).toContain("frame-ancestors 'none'");
  expect((await fetch(`${deskUrl}/..%2FdeskPage.ts`)).status).toBe(404);
});

test('an action that cannot be done is answered with the reason, and the next one works', async () => {
  const { deskUrl } = await simulate(await claimRun());
  const socket = open(deskUrl, {});
  const hear = async (): Promise<DeskNews> => JSON.parse(String((await once(socket, 'message'))[0]));
  const ask = (text: string) => {
    socket.send(text);
    return hear();
  };
  await hear();
  expect((await ask('{')).failure).toBe('this is no action of the desk');
  expect((await ask('{"kind":"press","area":"layers","position":99}')).failure).toContain('no key "99"');
  const { failure, actionCount, view } = await ask('{"kind":"moveTbar","percent":40}');
  expect([failure, actionCount, view.tbarPercent]).toEqual([undefined, 3, 40]);
});

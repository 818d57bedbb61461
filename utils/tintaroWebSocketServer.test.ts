import { once } from 'node:events';
import { expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { claimRun } from '../tests/support/isolatedRun';
import { TintaroWebSocketServer } from './tintaroWebSocketServer';

const PAGE = 'http://127.0.0.1:32080';

test('the relay passes each side the messages of the other, and refuses foreign pages', async () => {
  const port = (await claimRun()).ports.relay;
  new TintaroWebSocketServer({ port, getOwnOrigin: () => PAGE });

  async function join(clientId: string, origin?: string) {
    const heard: unknown[] = [];
    const connect = () => new WebSocket(`ws://127.0.0.1:${port}`, { origin });
    let socket = connect();
    await expect
      .poll(() => {
        if (socket.readyState === WebSocket.CLOSED) socket = connect().on('error', () => {});
        socket.on('error', () => {});
        return socket.readyState;
      })
      .toBe(WebSocket.OPEN);
    onTestFinished(() => socket.terminate());
    socket.on('message', (data) => heard.push(JSON.parse(String(data))));
    const say = (message: object) => socket.send(JSON.stringify({ clientId, ...message }));
    say({ type: 'init' });
    return { heard, say, socket };
  }

  const companion = await join('companion');
  const console = await join('vesko', PAGE);
  await expect.poll(() => companion.heard).toEqual([{ clientId: 'vesko', type: 'init' }]);
  companion.socket.send('no JSON');
  companion.say({ type: 'press', key: 1 });
  await expect.poll(() => console.heard).toEqual([{ clientId: 'companion', type: 'press', key: 1 }]);

  const foreign = new WebSocket(`ws://127.0.0.1:${port}`, { origin: 'https://example.com' });
  const [error] = await once(foreign, 'error');
  expect(error.message).toContain('401');
});

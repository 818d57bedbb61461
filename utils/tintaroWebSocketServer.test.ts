/*
 * Runs the relay on a port of its own and talks to it through real WebSockets, as both sides and
 * as strangers. Each test starts a relay and joins clients, which record what they hear. The first
 * test covers passing on and refusing, the second the limits on clients, waiting data and message
 * size.
 */
import { once } from 'node:events';
import { expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { claimRun } from '../tests/support/isolatedRun';
import { TintaroWebSocketServer } from './tintaroWebSocketServer';

const PAGE = 'http://127.0.0.1:32080';

async function startRelay() {
  const port = (await claimRun()).ports.relay;
  const relay = new TintaroWebSocketServer({ port, getOwnOrigin: () => PAGE });

  async function join(clientId: string, origin?: string) {
    const heard: unknown[] = [];
    const connect = () => new WebSocket(`ws://127.0.0.1:${port}`, { origin });
    let socket = connect();
    // The relay probes its port before it listens, so early attempts may be refused. A closed
    // socket is replaced until one is open.
    await expect
      .poll(() => {
        if (socket.readyState === WebSocket.CLOSED) socket = connect().on('error', () => {});
        socket.on('error', () => {});
        return socket.readyState;
      })
      .toBe(WebSocket.OPEN);
    onTestFinished(() => socket.terminate());
    socket.on('message', (data) => heard.push(JSON.parse(String(data))));
    // A message may bring its own `clientId`, which then replaces the one given on joining.
    const say = (message: object) => socket.send(JSON.stringify({ clientId, ...message }));
    say({ type: 'init' });
    return { heard, say, socket };
  }
  return { relay, port, join };
}

test('the relay passes each side the messages of the other, and refuses foreign pages', async () => {
  const { port, join } = await startRelay();
  const companion = await join('companion');
  const console = await join('vesko', PAGE);
  await expect.poll(() => companion.heard).toEqual([{ clientId: 'vesko', type: 'init' }]);
  companion.socket.send('no JSON');
  companion.say({ type: 'press', key: 1 });
  // The text that is no JSON was dropped without ending the connection, so only the key press
  // arrives.
  await expect.poll(() => console.heard).toEqual([{ clientId: 'companion', type: 'press', key: 1 }]);

  const foreign = new WebSocket(`ws://127.0.0.1:${port}`, { origin: 'https://example.com' });
  const [error] = await once(foreign, 'error');
  expect(error.message).toContain('401');
});

test('no machine can fill the memory of the relay', async () => {
  const { relay, join } = await startRelay();
  const companion = await join('companion');
  const stranger = await join('stranger');
  for (let id = 0; id < 100; id++) stranger.say({ type: 'init', clientId: `stranger ${id}` });
  // One `init` came from joining and 100 from the loop. All are passed on, but none of these names
  // is kept.
  await expect.poll(() => companion.heard).toHaveLength(101);
  expect([...relay.clients.keys()]).toEqual(['companion']);

  // What waits for a side that no longer reads has a limit too.
  companion.socket.pause();
  const large = { picture: 'x'.repeat(3 * 1024 ** 2) };
  // Asks the relay's end of the connection, because the paused end reads nothing and may not
  // notice the close.
  const isThere = () => relay.clients.get('companion')?.readyState === WebSocket.OPEN;
  // Each message of 3 MiB is within the limit of 4 MiB, but 60 of them make 180 MiB, well over the
  // 64 MiB that may wait.
  for (let count = 0; count < 60 && isThere(); count++) {
    stranger.say(large);
    await expect.poll(() => stranger.socket.bufferedAmount).toBe(0);
  }
  await expect.poll(isThere).toBe(false);

  // A message of 20 MiB is over the limit, so the relay closes its sender with 1009, the code for
  // a message too big.
  stranger.say({ picture: 'x'.repeat(20 * 1024 ** 2) });
  const [code] = await once(stranger.socket, 'close');
  expect(code).toBe(1009);
  const next = await join('companion');
  (await join('vesko')).say({ type: 'key', key: 1 });
  await expect.poll(() => next.heard).toContainEqual({ clientId: 'vesko', type: 'key', key: 1 });
});

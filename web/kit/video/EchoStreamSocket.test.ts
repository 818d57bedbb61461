/*
 * Runs the socket against a real WebSocket server on a free local port. Each row lists what the
 * server sends before it closes, and what the listener is to be told, in order, with the cause of
 * the break last.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { bigEndian } from '../../../simulator/preview/flv';
import { EchoStreamSocket } from './EchoStreamSocket';

/**
 * Without its last two bytes this ends in `tru`, which cannot be parsed. The third message then
 * decides by its first byte: 0 in the number 1, but not 0 in a bare `a`.
 */
const NUMBERED = Buffer.from('StreamOption{"sequence":true}');
const number = (at: number, text: string) => Buffer.concat([bigEndian(4, at), Buffer.from(text)]);

// The first number may be any, here 5. After 6 the socket expects 7, so 8 breaks it off, and `d`
// is never passed on because closing removes the handler.
test.each<[string, (Buffer | string)[], string[]]>([
  [
    'takes the numbers off, and breaks off at a gap',
    [NUMBERED, Buffer.from('header'), number(5, 'a'), number(6, 'b'), number(8, 'c'), number(9, 'd')],
    ['header', 'a', 'b', 'gap: 检测到流数据不连续，需要重连'],
  ],
  ['passes on what is not numbered', [Buffer.from('header'), Buffer.from('a')], ['header', 'a', 'video ws closed']],
  [
    'keeps an option to itself that announces no numbers',
    [Buffer.from('StreamOption{"sequence":false}'), Buffer.from('header'), Buffer.from('a')],
    ['header', 'a', 'video ws closed'],
  ],
  [
    'never takes an unreadable option for a picture, and plays on without numbers',
    [NUMBERED.subarray(0, -2), Buffer.from('header'), Buffer.from('a')],
    ['header', 'a', 'video ws closed'],
  ],
  [
    'finds the numbers by itself after an unreadable option',
    [NUMBERED.subarray(0, -2), Buffer.from('header'), number(1, 'a'), number(2, 'b')],
    ['header', 'a', 'b', 'video ws closed'],
  ],
  ['refuses text', [Buffer.from('header'), 'a'], ['header', 'Unsupported WebSocket message type: string']],
])('the socket of a stream %s', async (_, messages, expected) => {
  // The socket takes the global `WebSocket` in its constructor, so the stub has to be in place
  // before that.
  vi.stubGlobal('WebSocket', WebSocket);
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  onTestFinished(() => void server.close());
  onTestFinished(() => void vi.unstubAllGlobals());
  server.on('connection', (socket) => {
    // A Buffer is sent as a binary message and a string as a text message, which the socket
    // refuses.
    for (const message of messages) socket.send(message);
    socket.close();
  });
  await once(server, 'listening');

  const seen: string[] = [];
  const socket = new EchoStreamSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`, {
    onData: (chunk) => seen.push(Buffer.from(chunk).toString()),
    onBreak: (cause, isGap) => seen.push(isGap ? `gap: ${cause}` : cause),
  });
  expect(socket.getStatus()).toMatchObject({ wsState: WebSocket.CONNECTING, dataCount: 0 });
  await expect.poll(() => seen).toEqual(expected);
  // The last expected entry is the cause of the break; the others are pieces of the stream.
  expect(socket.getStatus()).toMatchObject({ streamCount: expected.length - 1 });
  expect(socket.getStatus().timeSinceLastData).toBeLessThan(10_000);
});

/*
 * Drives `serveReportSocket` from both ends: fake sockets deliver real frames, and everything
 * posted to the page is recorded. `serve` opens the first connection, so each recorded list begins
 * with 'open'. Batching, reconnecting and heartbeats all hang on timers, so the tests move a fake
 * clock and compare the order of what was posted.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { buildUniformProtocolFrame } from '../../../common/frames/index';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { HEARTBEAT_MS, HEARTBEAT_TAG, RECONNECT_PAUSE_MS, type Socket } from './ReportSocket';
import { serveReportSocket } from './serveReportSocket';
import { type FromSocketWorker, PortMessageType } from './socketMessages';

const frameOf = (tag: number, body: object = {}) =>
  buildUniformProtocolFrame(body, tag, { sn: 'A', seq: 0, source: '' }) ?? expect.unreachable();

/**
 * Does nothing on its own: a test must call `onopen` or `onclose` itself, and `close` fires no
 * event. The handlers are called optionally because `ReportSocket` sets them to null when it gives
 * a socket up.
 */
class FakeSocket {
  onopen?: () => void;
  onclose?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  readonly send = vi.fn();
  readonly close = vi.fn();

  deliver(bytes: ArrayBuffer | Uint8Array): void {
    // The copy gives the bytes a buffer of exactly their length, since a `Uint8Array` may be a
    // view into a larger one.
    this.onmessage?.({ data: new Uint8Array(bytes).slice().buffer });
  }
}

function serve() {
  const sockets: FakeSocket[] = [];
  const posted: FromSocketWorker[] = [];
  const { receive, stop } = serveReportSocket(
    (message) => posted.push(message),
    () => sockets[sockets.push(new FakeSocket()) - 1] as unknown as Socket,
  );
  onTestFinished(stop);
  receive({ type: PortMessageType.INIT, payload: { wsURL: 'ws://service' } });
  const newest = () => sockets.at(-1) ?? expect.unreachable();
  newest().onopen?.();
  const told = () =>
    posted.map((message) => {
      if (message.type === PortMessageType.REPORTS) return message.payload.map(({ tag }) => tag);
      return message.type === PortMessageType.LOG ? 'log' : message.payload.isOpen ? 'open' : 'down';
    });
  return { receive, sockets, newest, told };
}

// The clock must be faked before `serve` runs, because `ReportSocket` starts its heartbeat
// interval on construction.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the first report goes at once, those behind it together and in order, also past a damaged frame', () => {
  const { newest, told } = serve();
  for (const bytes of [frameOf(1), frameOf(2), new Uint8Array(5), frameOf(HEARTBEAT_TAG), frameOf(3)]) {
    newest().deliver(bytes);
  }
  // The five stray bytes cause both log entries, as a failed parse is logged twice. Report 2 still
  // waits for the 16 ms batch timer.
  expect(told()).toEqual(['open', [1], 'log', 'log']);
  vi.advanceTimersByTime(20);
  expect(told().at(-1)).toEqual([2, 3]);
});

test('what came before a desk key reaches the page before the key acts', () => {
  const { newest, told } = serve();
  for (const tag of [1, 2, DeviceReportTag.deskKeyTag]) newest().deliver(frameOf(tag));
  // The key flushes report 2, which restarts the batch timer, so the key itself waits for the next
  // batch.
  expect(told()).toEqual(['open', [1], [2]]);
  vi.advanceTimersByTime(20);
  expect(told()).toContainEqual([DeviceReportTag.deskKeyTag]);
});

test.for([DeviceReportTag.vexhubLayerCutTag, DeviceReportTag.screenTakeTag])(
  'the report %i of a switch reaches the page at once, behind what came before it',
  (tag) => {
    const { newest, told } = serve();
    for (const one of [1, 2, tag, 3]) newest().deliver(frameOf(one));
    expect(told()).toEqual(['open', [1], [2, tag]]);
    vi.advanceTimersByTime(20);
    expect(told().at(-1)).toEqual([3]);
  },
);

test('reports that came before a break reach the page before the news of it, and the socket is opened again', () => {
  const { newest, sockets, told } = serve();
  for (const tag of [1, 2]) newest().deliver(frameOf(tag));
  newest().onclose?.();
  vi.advanceTimersByTime(RECONNECT_PAUSE_MS);
  newest().onopen?.();
  expect(told()).toEqual(['open', [1], [2], 'down', 'open']);
  expect(sockets).toHaveLength(2);
});

test('a connection that answers the heartbeat stays, and one that falls silent is given up', () => {
  const { newest, told } = serve();
  const first = newest();
  first.send.mockImplementation(() => first.deliver(frameOf(HEARTBEAT_TAG)));
  // Each answer arrives within `send` and sets the count of silent beats back to 0.
  vi.advanceTimersByTime(20 * HEARTBEAT_MS);
  expect(told()).toEqual(['open']);

  first.send.mockImplementation(() => {});
  // Three beats go unanswered, and the fourth raises the count to 4, above the allowed 3. The
  // extra pause lets the next socket be created, but nobody opens it, so no second 'open' follows.
  vi.advanceTimersByTime(4 * HEARTBEAT_MS + RECONNECT_PAUSE_MS);
  expect(told()).toEqual(['open', 'log', 'down']);
  expect(first.close).toHaveBeenCalled();
  expect(newest()).not.toBe(first);
});

test('a frame without a connection is never sent later', () => {
  const { receive, newest, sockets } = serve();
  newest().onclose?.();
  receive({ type: PortMessageType.MSG, payload: frameOf(7) });
  vi.advanceTimersByTime(RECONNECT_PAUSE_MS);
  newest().onopen?.();
  receive({ type: PortMessageType.MSG, payload: frameOf(8) });
  // The pause of 1000 ms is shorter than the 5000 ms heartbeat, so only frame 8 is counted.
  expect(sockets.map(({ send }) => send.mock.calls.length)).toEqual([0, 1]);
});

test('a port gets the reports of its tags without waiting for the page', () => {
  const { receive, newest } = serve();
  const port = { postMessage: vi.fn(), close() {} };
  receive({ type: PortMessageType.OPEN_PORT, payload: { port: port as unknown as MessagePort, tags: [2] } });
  for (const tag of [1, 2, 3, 2]) newest().deliver(frameOf(tag));
  // No time is advanced, so the second report has reached the port while it still waits in the
  // page's batch.
  expect(port.postMessage.mock.calls.map(([{ payload }]) => payload.tag)).toEqual([2, 2]);
});

import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { buildUniformProtocolFrame, createFrameSequence } from '../../web/common/frames/index';
import type { Report } from '../model/command';

const SOCKET_PATH = '/vesko/v1/vexhub/ws';
const SIGN_OF_LIFE_EVERY_MS = 5000;

/** The WebSockets of all pages and workers. Each of them gets every report. */
export class ReportSockets {
  private readonly server = new WebSocketServer({ noServer: true, path: SOCKET_PATH });
  private readonly nextSeqId = createFrameSequence(0);
  private readonly beat = setInterval(() => this.sendSignOfLife(this.server.clients), SIGN_OF_LIFE_EVERY_MS).unref();

  /** The messages from pages are signs of life, and what is moved on a desk that they have drawn. */
  constructor(private readonly onMessage: (message: Uint8Array) => void = () => {}) {}

  serves(request: IncomingMessage): boolean {
    return this.server.shouldHandle(request) === true;
  }

  /** Lets a client in. It alone gets the greeting. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer, greeting: Report[]): void {
    this.server.handleUpgrade(request, socket, head, (client) => {
      client.on('error', () => client.terminate());
      client.on('message', (message) => {
        this.sendSignOfLife([client]);
        this.onMessage(message as Buffer);
      });
      for (const report of greeting) this.send([client], report);
    });
  }

  broadcast(report: Report): void {
    this.send(this.server.clients, report);
  }

  disconnectAll(): void {
    for (const client of this.server.clients) client.terminate();
  }

  stop(): void {
    clearInterval(this.beat);
    this.disconnectAll();
  }

  /** Sends a report with tag 0, to which nobody listens, so that clients see that the connection lives. */
  private sendSignOfLife(clients: Iterable<WebSocket>): void {
    this.send(clients, { tag: 0, header: { sn: '', seq: 0, source: '' }, body: {} });
  }

  private send(clients: Iterable<WebSocket>, { tag, header, body }: Omit<Report, 'tag'> & { tag: number }): void {
    const frame = buildUniformProtocolFrame(body, tag, header, this.nextSeqId());
    if (frame) for (const client of clients) client.send(frame);
  }
}

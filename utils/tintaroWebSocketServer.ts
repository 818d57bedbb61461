import { once } from 'node:events';
import { createServer } from 'node:net';
import { WebSocket, WebSocketServer } from 'ws';
import { appLog, messageOf } from '../core/log';
import { isRecord } from '../core/packagedConfig';
import { RELAY_PORT } from '../core/runProfile';

const COMPANION = 'companion';
const CONSOLE = 'vesko';

/** The largest message that is taken. Any machine may send some, and a page of keys with pictures is far smaller. */
const MOST_MESSAGE_BYTES = 4 * 1024 ** 2;
/** How much may wait for a side that has stopped reading. After that its connection ends, and it has to join anew. */
const MOST_WAITING_BYTES = 16 * MOST_MESSAGE_BYTES;
/** How much of a message is logged. Whole ones from a stranger would push everything else out of the log. */
const LOGGED_LENGTH = 10_000;

interface RelaySetting {
  port?: number;
  /** The origin of the console's own pages. Programs send none, and any other one is that of a foreign web page. */
  getOwnOrigin(): string;
}

/** Passes messages between the keyboard view and the companion program, which do not know each other's address. */
export class TintaroWebSocketServer {
  /** The newest connection of each side. Others may speak too, but nothing is ever sent to them. */
  readonly clients = new Map<string, WebSocket>();
  private readonly port: number;

  constructor(private readonly setting: RelaySetting) {
    this.port = setting.port ?? RELAY_PORT;
    this.start().catch((error) => appLog.info(`[Tintaro/WS] not started: ${messageOf(error)}`));
  }

  private async start(): Promise<void> {
    if (await this.checkPortInUse()) return appLog.info(`[Tintaro/WS] port ${this.port} is in use`);
    const server = new WebSocketServer({
      port: this.port,
      maxPayload: MOST_MESSAGE_BYTES,
      verifyClient: ({ origin }: { origin?: string }) => !origin || origin === this.setting.getOwnOrigin(),
    });
    server.on('error', (error) => appLog.info(`[Tintaro/WS] server error: ${error.message}`));
    server.on('connection', (client) => {
      appLog.info('[Tintaro/WS] Client connected');
      // Without a listener a broken connection would end the shell.
      client.on('error', () => this.logOfCompanion(client, 'error'));
      client.on('close', () => this.logOfCompanion(client, 'close'));
      client.on('message', (data, isBinary) => this.handleMsg(client, data as Buffer, isBinary));
    });
    appLog.info('[Tintaro/WS] init~');
  }

  private async checkPortInUse(): Promise<boolean> {
    // The companion program may be trying already. Its connection is ended, or it would keep the probe open for good.
    const probe = createServer((connection) => connection.on('error', () => {}).destroy());
    try {
      await once(probe.listen(this.port), 'listening');
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return true;
      throw error;
    }
    await once(probe.close(), 'close');
    return false;
  }

  private handleMsg(client: WebSocket, data: Buffer, isBinary: boolean): void {
    const text = data.toString('utf8');
    appLog.info(`[Tintaro/WS] handleMsg: ${text.slice(0, LOGGED_LENGTH)}`);
    let message: unknown;
    try {
      message = JSON.parse(text);
    } catch {
      appLog.info('[Tintaro/WS] dropped: no JSON');
      return;
    }
    const { type, clientId } = isRecord(message) ? message : {};
    if (type === 'init' && (clientId === COMPANION || clientId === CONSOLE)) this.clients.set(clientId, client);
    this.sendMsg(clientId === COMPANION ? CONSOLE : COMPANION, data, isBinary);
  }

  private logOfCompanion(client: WebSocket, event: string): void {
    if (this.clients.get(COMPANION) === client) appLog.info(`[Tintaro/WS] ${event}`);
  }

  private sendMsg(clientId: string, data: Buffer, binary: boolean): void {
    const client = this.clients.get(clientId);
    if (client?.readyState !== WebSocket.OPEN) return;
    if (client.bufferedAmount > MOST_WAITING_BYTES) client.terminate();
    else client.send(data, { binary });
  }
}

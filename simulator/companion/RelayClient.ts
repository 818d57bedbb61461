import { WebSocket } from 'ws';

const RETRY_MS = 3000;
const KEPT_MESSAGES = 20;

/** The companion program's side of the relay, over which the keyboard view tells it what is pressed. */
export class RelayClient {
  /** The newest messages that have arrived, the last one at the end. */
  readonly received: unknown[] = [];
  private socket: WebSocket | undefined;
  private retry: NodeJS.Timeout | undefined;

  /** Connects again and again, because the relay is there only while the keyboard view runs. */
  constructor(private readonly port: number) {
    this.connect();
  }

  stop(): void {
    clearTimeout(this.retry);
    this.socket?.removeAllListeners('close').terminate();
  }

  private connect(): void {
    const socket = new WebSocket(`ws://127.0.0.1:${this.port}`);
    this.socket = socket;
    socket.on('open', () => socket.send(JSON.stringify({ type: 'init', clientId: 'companion' })));
    socket.on('message', (data) => {
      const message: unknown = JSON.parse(String(data));
      if ((message as { type?: unknown }).type !== 'init') this.received.push(message);
      if (this.received.length > KEPT_MESSAGES) this.received.shift();
    });
    socket.on('error', () => {});
    socket.on('close', () => {
      this.retry = setTimeout(() => this.connect(), RETRY_MS).unref();
    });
  }
}

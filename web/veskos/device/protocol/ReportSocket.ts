import { buildUniformProtocolFrame, type UniformProtocolFrame } from '../../../common/frames/index';

export const HEARTBEAT_MS = 5000;
export const RECONNECT_PAUSE_MS = 1000;
const SILENT_BEATS_ALLOWED = 3;
/** No listener knows it. */
export const HEARTBEAT_TAG = 0;

export type Socket = Pick<WebSocket, 'binaryType' | 'onopen' | 'onclose' | 'onerror' | 'onmessage' | 'send' | 'close'>;

export interface SocketEvents {
  onMessage(message: ArrayBuffer): void;
  /** Also told of an attempt that failed. */
  onState(isOpen: boolean): void;
}

/** The connection to the service, opened again whenever it breaks or falls silent. */
export class ReportSocket {
  private socket: Socket | undefined;
  private isOpen = false;
  /** Beats are counted, not timed, so neither a changed clock nor sleep looks like silence. */
  private silentBeats = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly heartbeat = setInterval(() => this.beat(), HEARTBEAT_MS);

  constructor(
    private readonly createSocket: () => Socket,
    private readonly events: SocketEvents,
  ) {
    this.connect();
  }

  /** False when there is no connection. A frame is never kept: a knob must not move long after it was turned. */
  send(frame: UniformProtocolFrame): boolean {
    if (this.isOpen) this.socket?.send(frame);
    return this.isOpen;
  }

  stop(): void {
    clearInterval(this.heartbeat);
    clearTimeout(this.pause);
    this.abandon();
  }

  private connect(): void {
    this.silentBeats = 0;
    try {
      this.socket = this.createSocket();
    } catch {
      this.startOver();
      return;
    }
    // Bytes, unlike blobs, are there at once, so a small frame cannot overtake a large one.
    this.socket.binaryType = 'arraybuffer';
    this.socket.onopen = () => {
      this.isOpen = true;
      this.events.onState(true);
    };
    this.socket.onclose = () => this.startOver();
    // Every error is followed by the close.
    this.socket.onerror = () => {};
    this.socket.onmessage = ({ data }) => {
      this.silentBeats = 0;
      if (typeof data !== 'string') this.events.onMessage(data);
    };
  }

  private beat(): void {
    if (!this.socket) return;
    if (++this.silentBeats > SILENT_BEATS_ALLOWED) {
      this.startOver();
      return;
    }
    const frame = buildUniformProtocolFrame({}, HEARTBEAT_TAG, { sn: '', seq: 0, source: '' });
    if (frame) this.send(frame);
  }

  private startOver(): void {
    this.abandon();
    this.events.onState(false);
    this.pause = setTimeout(() => this.connect(), RECONNECT_PAUSE_MS);
  }

  /** A dead connection may take minutes to close, so it is not waited for. */
  private abandon(): void {
    if (this.socket) Object.assign(this.socket, { onopen: null, onclose: null, onmessage: null }).close();
    this.socket = undefined;
    this.isOpen = false;
  }
}

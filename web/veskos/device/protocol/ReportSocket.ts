import { buildUniformProtocolFrame, type UniformProtocolFrame } from '../../../common/frames/index';

export const HEARTBEAT_MS = 5000;
export const RECONNECT_PAUSE_MS = 1000;
const SILENT_BEATS_ALLOWED = 3;
/** The tag of heartbeat frames and of the answers to them, which are not passed on as reports. */
export const HEARTBEAT_TAG = 0;

export type Socket = Pick<WebSocket, 'binaryType' | 'onopen' | 'onclose' | 'onerror' | 'onmessage' | 'send' | 'close'>;

export interface SocketEvents {
  onMessage(message: ArrayBuffer): void;
  /** Called when the connection has opened or closed, and also when an attempt to connect has failed. */
  onState(isOpen: boolean): void;
  /** Called when the service has fallen silent, and the connection is given up. */
  onSilence?(): void;
}

/** The connection to the service, opened again whenever it breaks or falls silent. */
export class ReportSocket {
  private socket: Socket | undefined;
  private isOpen = false;
  /**
   * How many heartbeats were sent since the last message arrived. Heartbeats are counted instead of time, so neither a
   * changed clock nor a sleeping computer looks like a silent service.
   */
  private silentBeats = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly heartbeat = setInterval(() => this.beat(), HEARTBEAT_MS);

  constructor(
    private readonly createSocket: () => Socket,
    private readonly events: SocketEvents,
  ) {
    this.connect();
  }

  /**
   * Sends a frame at once. Without a connection the frame is dropped and the result is false, because a knob that was
   * turned on a desk must not take effect long afterwards.
   */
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
    // Array buffers can be read at once. Reading a blob takes time, in which a small frame could overtake a large one.
    this.socket.binaryType = 'arraybuffer';
    this.socket.onopen = () => {
      this.isOpen = true;
      this.events.onState(true);
    };
    this.socket.onclose = () => this.startOver();
    // Nothing to do here, because every error is followed by a close event.
    this.socket.onerror = () => {};
    this.socket.onmessage = ({ data }) => {
      this.silentBeats = 0;
      if (typeof data !== 'string') this.events.onMessage(data);
    };
  }

  private beat(): void {
    if (!this.socket) return;
    if (++this.silentBeats > SILENT_BEATS_ALLOWED) {
      this.events.onSilence?.();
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

  /** Gives up the socket without waiting for its close event. A dead connection may take minutes to close. */
  private abandon(): void {
    if (this.socket) Object.assign(this.socket, { onopen: null, onclose: null, onmessage: null }).close();
    this.socket = undefined;
    this.isOpen = false;
  }
}

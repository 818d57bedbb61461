import { isRecord } from '../../common/isRecord';

const OPTION_KEYWORD = 'StreamOption';
const NUMBER_BYTES = 4;

export interface StreamListener {
  /** Called with each piece of the stream, in order. */
  onData(chunk: ArrayBuffer): void;
  /** Called once, when the stream has ended. One that only lost a packet can go on at once over a new connection. */
  onBreak(cause: string, isGap?: boolean): void;
}

/** How a connection is doing, for the log. */
export interface EchoStreamStatus {
  /** The state of the connection, as the `readyState` of a WebSocket. */
  wsState: number;
  /** How many messages have come. */
  dataCount: number;
  /** How many of these messages belong to the stream itself. */
  streamCount: number;
  lastDataTime: number;
  timeSinceLastData: number;
}

/** One connection to a preview stream. A first message may announce numbered packets: a gap in them breaks it off. */
export class EchoStreamSocket {
  private readonly socket: WebSocket;
  private dataCount = 0;
  private streamCount = 0;
  private lastDataTime = 0;
  private isNumbered = false;
  /** Whether the option could not be read, so that the first packet has to say whether it has a number. */
  private isDoubtful = false;
  private lastNumber?: number;

  constructor(
    url: string,
    private readonly listener: StreamListener,
  ) {
    this.socket = new WebSocket(url);
    this.socket.binaryType = 'arraybuffer';
    this.socket.onmessage = ({ data }) => this.receive(data);
    this.socket.onerror = () => {};
    this.socket.onclose = () => this.breakOff('video ws closed');
  }

  close(): void {
    this.socket.onmessage = null;
    this.socket.onclose = null;
    this.socket.close();
  }

  getStatus(): EchoStreamStatus {
    const { dataCount, streamCount, lastDataTime } = this;
    const timeSinceLastData = Date.now() - lastDataTime;
    return { wsState: this.socket.readyState, dataCount, streamCount, lastDataTime, timeSinceLastData };
  }

  private receive(data: unknown): void {
    this.dataCount++;
    this.lastDataTime = Date.now();
    if (!(data instanceof ArrayBuffer)) {
      this.breakOff(`Unsupported WebSocket message type: ${typeof data}`);
      return;
    }
    const option = this.dataCount === 1 ? new TextDecoder().decode(data).split(OPTION_KEYWORD)[1] : undefined;
    // No packet of a stream begins with a zero, unless it is the first digit of its number.
    if (this.isDoubtful && this.dataCount === 3) this.isNumbered = new Uint8Array(data)[0] === 0;
    if (option !== undefined) this.readOption(option);
    // The header, which follows the option, has no number.
    else if (!this.isNumbered || this.dataCount === 2) this.pass(data);
    else this.readNumbered(data);
  }

  /** Reads whether packets are numbered. */
  private readOption(text: string): void {
    try {
      const option: unknown = JSON.parse(text);
      this.isNumbered = isRecord(option) && Boolean(option.sequence);
    } catch (error) {
      console.warn('Failed to parse StreamOption JSON:', error);
      this.isDoubtful = true;
    }
  }

  private readNumbered(packet: ArrayBuffer): void {
    const number = packet.byteLength >= NUMBER_BYTES ? new DataView(packet).getUint32(0) : Number.NaN;
    const isNext = number === (this.lastNumber === undefined ? number : this.lastNumber + 1);
    this.lastNumber = number;
    if (isNext) this.pass(packet.slice(NUMBER_BYTES));
    else this.breakOff('检测到流数据不连续，需要重连', true);
  }

  private pass(chunk: ArrayBuffer): void {
    this.streamCount++;
    this.listener.onData(chunk);
  }

  private breakOff(cause: string, isGap = false): void {
    this.close();
    this.listener.onBreak(cause, isGap);
  }
}

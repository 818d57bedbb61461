import { type ParsedUniformFrame, PROTOCOL_CONSTANTS } from './frameFormat';
import {
  hasSoundHead,
  parseUniformProtocol,
  readFrameLength,
  type UniformParseOptions,
  withDefaults,
} from './parseFrame';

const { FRAME_HEAD_LENGTH } = PROTOCOL_CONSTANTS;
const DELIMITER = new TextEncoder().encode('BRIX');

export interface PacketExtraction {
  packets: Uint8Array[];
  /** The incomplete frame at the end, to be put in front of the next chunk. */
  remaining?: Uint8Array;
  invalidPackets: Uint8Array[];
}

/** Cuts byte streams into frames, always with the same options. */
export class UniformProtocolParser {
  private options: Required<UniformParseOptions>;

  constructor(options: UniformParseOptions = {}) {
    this.options = withDefaults(options);
  }

  parse(buffer: ArrayBuffer | Uint8Array): ParsedUniformFrame {
    return parseUniformProtocol(buffer, this.options);
  }

  setOptions(options: UniformParseOptions): void {
    this.options = withDefaults({ ...this.options, ...options });
  }

  getOptions(): Required<UniformParseOptions> {
    return { ...this.options };
  }

  readFrameLength(bytes: Uint8Array): number | undefined {
    return readFrameLength(bytes);
  }

  /** Takes the first frame by its declared length alone. The delimiter is not looked at. */
  extractCompletePacket(bytes: Uint8Array): { packet: Uint8Array; remaining?: Uint8Array } | undefined {
    const end = FRAME_HEAD_LENGTH + (readFrameLength(bytes) ?? Number.POSITIVE_INFINITY);
    return bytes.length < end ? undefined : cutAt(bytes, end);
  }

  extractAllCompletePackets(bytes: Uint8Array): PacketExtraction {
    const packets: Uint8Array[] = [];
    const invalidPackets: Uint8Array[] = [];
    let remaining = bytes.length > 0 ? bytes : undefined;
    while (remaining) {
      const skipped = this.measureDamage(remaining);
      const cut = skipped > 0 ? cutAt(remaining, skipped) : this.extractCompletePacket(remaining);
      if (!cut) break;

      const packet = new Uint8Array(cut.packet);
      remaining = cut.remaining;
      try {
        this.parse(packet);
        packets.push(packet);
      } catch (error) {
        console.error('[ProtocolHandler] 数据包解析失败:', (error as Error).message);
        invalidPackets.push(packet);
      }
    }
    return { packets, remaining, invalidPackets };
  }

  /**
   * How many bytes at the start belong to no frame. The length in a damaged head could make the stream wait for
   * gigabytes, so it is not trusted: reading goes on at the next delimiter.
   */
  private measureDamage(bytes: Uint8Array): number {
    const start = findDelimiter(bytes, 0);
    const isHeadDamaged =
      start === 0 && this.options.enableChecksum && bytes.length >= FRAME_HEAD_LENGTH && !hasSoundHead(bytes);
    return isHeadDamaged ? findDelimiter(bytes, 1) : start;
  }
}

export const createParser = (options?: UniformParseOptions) => new UniformProtocolParser(options);

const cutAt = (bytes: Uint8Array, end: number) => ({
  packet: bytes.subarray(0, end),
  remaining: bytes.length > end ? bytes.subarray(end) : undefined,
});

/** Finds the next delimiter, also one that the end of the chunk cuts short. Without one, gives the end of the chunk. */
function findDelimiter(bytes: Uint8Array, from: number): number {
  const beginsAt = (at: number) => DELIMITER.every((letter, index) => (bytes[at + index] ?? letter) === letter);
  let at = from;
  while (!beginsAt(at)) at++;
  return at;
}

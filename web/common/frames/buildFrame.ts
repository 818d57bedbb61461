import { calculateCRC16 } from './crc16';
import { OFFSET, PROTOCOL_CONSTANTS, type UniformProtocolFrame } from './frameFormat';

const { FRAME_DELIMITER, FRAME_HEAD_LENGTH, TLV_HEADER_LENGTH } = PROTOCOL_CONSTANTS;
const SEQUENCE_LIMIT = 0x7fffffff;

const utf8 = new TextEncoder();

/** Makes the counter of a writer. It rises before each frame, so the first one carries 2. */
export function createFrameSequence(last = 1): () => number {
  let sequence = last;
  return () => {
    sequence = sequence + 1 >= SEQUENCE_LIMIT ? 1 : sequence + 1;
    return sequence;
  };
}

export const nextFrameSequence = createFrameSequence();

/**
 * Writes one frame. The command is a number or its four bytes, low byte first. Gives nothing, after a line on the
 * console, when the records do not fit a frame.
 */
export function buildUniformProtocolFrame(
  body: unknown,
  command: number | ArrayLike<number>,
  header: unknown,
  seqId = nextFrameSequence(),
): UniformProtocolFrame | undefined {
  try {
    const commandCode =
      typeof command === 'number' ? command : new DataView(Uint8Array.from(command).buffer).getUint32(0, true);
    return writeFrame(toJsonBytes(header), commandCode, toJsonBytes(body), seqId);
  } catch (error) {
    console.error('[wsPresenter] 生成 ws payload 失败', error);
    return undefined;
  }
}

const toJsonBytes = (record: unknown) => utf8.encode(JSON.stringify(record ?? {}));

function writeFrame(header: Uint8Array, commandCode: number, body: Uint8Array, seqId: number): UniformProtocolFrame {
  if (header.length > 0xffff) throw new RangeError('The header of a frame holds at most 65535 bytes.');
  const tlv2 = OFFSET.tlv1 + TLV_HEADER_LENGTH + header.length;
  const frame = new Uint8Array(tlv2 + TLV_HEADER_LENGTH + body.length);
  const view = new DataView(frame.buffer);
  const writeLength = (at: number, length: number) => {
    view.setUint16(at, length >>> 16, true);
    view.setUint16(at + 2, length & 0xffff, true);
  };

  view.setUint32(0, FRAME_DELIMITER);
  view.setUint8(OFFSET.frameType, 1);
  writeLength(OFFSET.tunnelId, frame.length - FRAME_HEAD_LENGTH);
  view.setUint32(OFFSET.sequence, seqId & SEQUENCE_LIMIT, true);
  view.setUint16(OFFSET.totalPacketNum, 1, true);
  writeLength(OFFSET.tlv1 + 4, header.length);
  frame.set(header, OFFSET.tlv1 + TLV_HEADER_LENGTH);
  view.setUint32(tlv2, commandCode, true);
  writeLength(tlv2 + 4, body.length);
  frame.set(body, tlv2 + TLV_HEADER_LENGTH);

  // This comes last, because the head's checksum covers that of the body.
  view.setUint16(OFFSET.bodyChecksum, calculateCRC16(frame.subarray(FRAME_HEAD_LENGTH)), true);
  view.setUint16(OFFSET.headChecksum, calculateCRC16(frame.subarray(0, OFFSET.headChecksum)), true);
  return frame;
}

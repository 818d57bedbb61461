import { calculateCRC16 } from './crc16';
import {
  type FrameHead,
  OFFSET,
  type ParsedUniformFrame,
  PROTOCOL_CONSTANTS,
  type RequestHead,
  type TlvData,
} from './frameFormat';
import { ParseError, ParseErrorType } from './ParseError';

const { FRAME_DELIMITER, FRAME_HEAD_LENGTH, TLV_HEADER_LENGTH, SUPPORTED_FRAME_TYPES, SUPPORTED_REQUEST_BODY_TYPES } =
  PROTOCOL_CONSTANTS;

export interface UniformParseOptions {
  enableChecksum?: boolean;
  /** Whether the length of the second record has 32 bits. */
  enableExtendedLength?: boolean;
  autoParseJSON?: boolean;
  /** Whether to refuse unsupported types and data that is no JSON. */
  strictMode?: boolean;
  logJSONParseErrors?: boolean;
}

export const DEFAULT_PARSE_OPTIONS = {
  enableChecksum: true,
  enableExtendedLength: true,
  autoParseJSON: true,
  strictMode: false,
} as const;

export const withDefaults = (options: UniformParseOptions): Required<UniformParseOptions> => ({
  enableChecksum: options.enableChecksum ?? DEFAULT_PARSE_OPTIONS.enableChecksum,
  enableExtendedLength: options.enableExtendedLength ?? DEFAULT_PARSE_OPTIONS.enableExtendedLength,
  autoParseJSON: options.autoParseJSON ?? DEFAULT_PARSE_OPTIONS.autoParseJSON,
  strictMode: options.strictMode ?? DEFAULT_PARSE_OPTIONS.strictMode,
  logJSONParseErrors: options.logJSONParseErrors ?? true,
});

const utf8 = new TextDecoder();

// Reads a byte. Every caller has checked the length before.
const u8 = (bytes: Uint8Array, at: number) => bytes[at] as number;
const u16 = (bytes: Uint8Array, at: number) => u8(bytes, at) | (u8(bytes, at + 1) << 8);
const u32 = (bytes: Uint8Array, at: number) => u16(bytes, at) + u16(bytes, at + 2) * 0x10000;
const readDelimiter = (bytes: Uint8Array) =>
  ((u8(bytes, 0) << 24) | (u8(bytes, 1) << 16) | (u8(bytes, 2) << 8) | u8(bytes, 3)) >>> 0;

/** Reads one frame. Every refusal is a `ParseError`. */
export function parseUniformProtocol(
  buffer: ArrayBuffer | Uint8Array,
  given: UniformParseOptions = {},
): ParsedUniformFrame {
  const frame = parseInPlace(buffer, given);
  for (const tlv of [frame.tlv1, frame.tlv2]) tlv.data = new Uint8Array(tlv.data);
  return frame;
}

/** Reads a frame whose `data` are views of the buffer. That spares two copies where only the JSON is wanted. */
export function parseInPlace(buffer: ArrayBuffer | Uint8Array, given: UniformParseOptions): ParsedUniformFrame {
  const options = withDefaults(given);
  const bytes = buffer instanceof Uint8Array ? buffer : new Uint8Array(buffer);

  requireLength(bytes, FRAME_HEAD_LENGTH, '至少需要');
  if (readDelimiter(bytes) !== FRAME_DELIMITER) {
    throw new ParseError(ParseErrorType.INVALID_FRAME_DELIMITER, '无效的Frame Delimiter，期望"BRIX"');
  }
  const frameHead = readFrameHead(bytes);
  if (options.strictMode && !SUPPORTED_FRAME_TYPES.includes(frameHead.frameType)) {
    throw new ParseError(ParseErrorType.UNSUPPORTED_FRAME_TYPE, `不支持的Frame Type: ${frameHead.frameType}`);
  }
  if (options.enableChecksum) requireChecksum('Head', bytes.subarray(0, OFFSET.headChecksum), frameHead.headChecksum);

  const end = FRAME_HEAD_LENGTH + frameHead.frameLength;
  requireLength(bytes, end, '期望');
  requireLength(bytes, OFFSET.tlv1, '至少需要');
  const requestHead = readRequestHead(bytes);
  if (options.strictMode && !SUPPORTED_REQUEST_BODY_TYPES.includes(requestHead.requestBodyType)) {
    const message = `不支持的Request Body Type: ${requestHead.requestBodyType}`;
    throw new ParseError(ParseErrorType.UNSUPPORTED_REQUEST_BODY_TYPE, message);
  }

  const tlv1 = readTlv(bytes, OFFSET.tlv1, false, options);
  const tlv2 = readTlv(
    bytes,
    OFFSET.tlv1 + TLV_HEADER_LENGTH + tlv1.actualDataLength,
    options.enableExtendedLength,
    options,
  );
  if (options.enableChecksum) requireChecksum('Body', bytes.subarray(FRAME_HEAD_LENGTH, end), frameHead.bodyChecksum);

  return { frameHead, requestHead, tlv1, tlv2, isMultiPacket: requestHead.totalPacketNum > 1, rawBuffer: buffer };
}

export const quickParse = (buffer: ArrayBuffer | Uint8Array) => parseUniformProtocol(buffer, DEFAULT_PARSE_OPTIONS);

/** The number of bytes after the head; nothing while the head is incomplete. */
export function readFrameLength(bytes: Uint8Array): number | undefined {
  if (bytes.length < FRAME_HEAD_LENGTH) return undefined;
  // A tunnel id below 0x8000 doubles as the high half of the length.
  const high = u16(bytes, OFFSET.tunnelId);
  return (high < 0x8000 ? high * 0x10000 : 0) + u16(bytes, OFFSET.length);
}

export const hasSoundHead = (bytes: Uint8Array) =>
  calculateCRC16(bytes.subarray(0, OFFSET.headChecksum)) === u16(bytes, OFFSET.headChecksum);

function requireLength({ length }: Uint8Array, expectedLength: number, wording: string): void {
  if (length >= expectedLength) return;
  const message = `消息长度不足，${wording}${expectedLength}字节，实际${length}字节`;
  throw new ParseError(ParseErrorType.INSUFFICIENT_DATA, message, { expectedLength, actualLength: length });
}

function requireChecksum(part: 'Head' | 'Body', bytes: Uint8Array, stored: number): void {
  const computed = calculateCRC16(bytes);
  if (computed === stored) return;
  throw new ParseError(ParseErrorType.CHECKSUM_FAILED, `Frame ${part}校验失败，期望：${stored}，计算：${computed}`);
}

function readFrameHead(bytes: Uint8Array): FrameHead {
  return {
    frameDelimiter: readDelimiter(bytes),
    version: u8(bytes, OFFSET.versionAndPriority) & 0x0f,
    priority: u8(bytes, OFFSET.versionAndPriority) >> 4,
    frameType: u8(bytes, OFFSET.frameType),
    dst: u32(bytes, OFFSET.dst),
    src: u32(bytes, OFFSET.src),
    tunnelId: u16(bytes, OFFSET.tunnelId),
    frameLength: readFrameLength(bytes) ?? 0,
    bodyChecksum: u16(bytes, OFFSET.bodyChecksum),
    headChecksum: u16(bytes, OFFSET.headChecksum),
  };
}

function readRequestHead(bytes: Uint8Array): RequestHead {
  const sequence = u32(bytes, OFFSET.sequence);
  return {
    seqId: sequence & 0x7fffffff,
    isResponse: sequence > 0x7fffffff,
    totalPacketNum: u16(bytes, OFFSET.totalPacketNum),
    packetIndex: u16(bytes, OFFSET.packetIndex),
    requestBodyType: u8(bytes, OFFSET.requestBodyType),
    reserved: u8(bytes, OFFSET.reserved),
  };
}

/** Reads a record. It may reach to the end of the buffer, whatever the frame's length says. */
function readTlv(
  bytes: Uint8Array,
  offset: number,
  isExtended: boolean,
  options: Required<UniformParseOptions>,
): TlvData {
  const start = offset + TLV_HEADER_LENGTH;
  if (bytes.length < start) throw new ParseError(ParseErrorType.INSUFFICIENT_DATA, 'TLV头部长度不足', { offset });

  const [high, low] = [u16(bytes, offset + 4), u16(bytes, offset + 6)];
  // The extended length has a sign, and a negative one means no data.
  const length = isExtended ? (high << 16) | low : low;
  const end = start + Math.max(length, 0);
  if (bytes.length < end) {
    const message = `TLV数据长度不足，需要${end}字节，实际${bytes.length}字节`;
    throw new ParseError(ParseErrorType.INSUFFICIENT_DATA, message, {
      offset,
      expectedLength: end,
      actualLength: bytes.length,
    });
  }

  const tlv: TlvData = {
    commandCode: u32(bytes, offset),
    errorCodeOrLengthHigh: high,
    dataLengthOrLengthLow: low,
    actualDataLength: length,
    data: bytes.subarray(start, end),
  };
  if (options.autoParseJSON && length > 0) decodeJson(tlv, start, options);
  return tlv;
}

function decodeJson(tlv: TlvData, offset: number, { strictMode, logJSONParseErrors }: UniformParseOptions): void {
  try {
    tlv.jsonData = JSON.parse(utf8.decode(tlv.data));
  } catch (error) {
    const { message } = error as Error;
    if (strictMode) throw new ParseError(ParseErrorType.JSON_PARSE_FAILED, `JSON解析失败: ${message}`, { offset });
    if (!logJSONParseErrors) return;
    console.warn(`[UniformProtocolParser] JSON解析失败（非严格模式）: ${message}`, {
      offset,
      commandCode: tlv.commandCode,
    });
  }
}

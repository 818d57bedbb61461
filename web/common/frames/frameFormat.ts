export const VERSION = '1.0.0';

export const PROTOCOL_CONSTANTS = {
  /** The letters "BRIX", read as one big-endian number. Every other number of a frame is little-endian. */
  FRAME_DELIMITER: 0x42524958,
  FRAME_HEAD_LENGTH: 22,
  REQUEST_HEAD_LENGTH: 10,
  TLV_HEADER_LENGTH: 8,
  SUPPORTED_FRAME_TYPES: [1] as readonly number[],
  SUPPORTED_REQUEST_BODY_TYPES: [0] as readonly number[],
} as const;

/** Where the fields begin, in bytes from the start of the frame. */
export const OFFSET = {
  versionAndPriority: 4,
  frameType: 5,
  dst: 6,
  src: 10,
  tunnelId: 14,
  length: 16,
  bodyChecksum: 18,
  headChecksum: 20,
  sequence: 22,
  totalPacketNum: 26,
  packetIndex: 28,
  requestBodyType: 30,
  reserved: 31,
  tlv1: 32,
} as const;

/** One binary message of the device protocol. */
export type UniformProtocolFrame = Uint8Array<ArrayBuffer>;

export interface FrameHead {
  frameDelimiter: number;
  version: number;
  priority: number;
  frameType: number;
  dst: number;
  src: number;
  tunnelId: number;
  /** The number of bytes after the head. */
  frameLength: number;
  bodyChecksum: number;
  headChecksum: number;
}

export interface RequestHead {
  seqId: number;
  isResponse: boolean;
  totalPacketNum: number;
  packetIndex: number;
  requestBodyType: number;
  reserved: number;
}

export interface TlvData {
  commandCode: number;
  errorCodeOrLengthHigh: number;
  dataLengthOrLengthLow: number;
  actualDataLength: number;
  data: Uint8Array;
  /** Absent when decoding is off, the data is empty or it is no JSON. */
  jsonData?: unknown;
}

export interface ParsedUniformFrame {
  frameHead: FrameHead;
  requestHead: RequestHead;
  /** The header of the report. */
  tlv1: TlvData;
  /** The body of the report; its command code is the report's tag. */
  tlv2: TlvData;
  /** One packet of a split message. Packets are never joined. */
  isMultiPacket: boolean;
  rawBuffer: ArrayBuffer | Uint8Array;
}

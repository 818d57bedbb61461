import type { Frame, ParameterSets } from './H264Encoder';

const VIDEO_TAG = 9;
const TAG_HEADER_BYTES = 11;
const AVC_FRAME = { key: 0x17, predicted: 0x27 };
const AVC_PACKET = { codecData: 0, units: 1 };

/** The head of a stream: version 1, video only, and the size of the tag before the first. */
export const FLV_HEADER = Buffer.concat([Buffer.from('FLV'), Buffer.of(1, 1), bigEndian(4, 9), bigEndian(4, 0)]);

export function toCodecTag({ sequence, picture }: ParameterSets, timeMs: number): Buffer {
  return toVideoTag(AVC_FRAME.key, AVC_PACKET.codecData, timeMs, [
    Buffer.of(1),
    sequence.subarray(1, 4),
    // These bytes say that the lengths of units take four bytes, and that there is one set of each kind.
    Buffer.of(0xff, 0xe1),
    bigEndian(2, sequence.length),
    sequence,
    Buffer.of(1),
    bigEndian(2, picture.length),
    picture,
  ]);
}

export function toFrameTag({ isKey, slice }: Frame, timeMs: number): Buffer {
  const frameType = isKey ? AVC_FRAME.key : AVC_FRAME.predicted;
  return toVideoTag(frameType, AVC_PACKET.units, timeMs, [bigEndian(4, slice.length), slice]);
}

/** A number as bytes, the highest first. What does not fit wraps around. */
export function bigEndian(byteCount: number, value: number): Buffer {
  const bytes = Buffer.alloc(byteCount);
  bytes.writeUIntBE(Math.floor(value) % 256 ** byteCount, 0, byteCount);
  return bytes;
}

function toVideoTag(frameType: number, packetType: number, timeMs: number, content: Buffer[]): Buffer {
  const compositionTime = bigEndian(3, 0);
  const streamId = bigEndian(3, 0);
  const data = Buffer.concat([Buffer.of(frameType, packetType), compositionTime, ...content]);
  return Buffer.concat([
    Buffer.of(VIDEO_TAG),
    bigEndian(3, data.length),
    bigEndian(3, timeMs),
    bigEndian(1, timeMs / 2 ** 24),
    streamId,
    data,
    bigEndian(4, TAG_HEADER_BYTES + data.length),
  ]);
}

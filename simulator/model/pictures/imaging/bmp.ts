import type { Size } from '../../../../web/common/geometry/shapes';
import { decodeJpeg, decodePng } from './codecs';
import { CHANNELS, type Raster } from './raster';

const FILE_HEADER_BYTES = 14;
/** The length of the header in version 4, the first that knows an alpha channel. */
const INFO_HEADER_BYTES = 108;
const BIT_FIELDS = 3;
/** The masks of red, green, blue and alpha, in the order that every reader knows. */
const MASKS = [0x00ff0000, 0x0000ff00, 0x000000ff, 0xff000000];
const SRGB = 0x73524742;

/** Turns a kept picture into a BMP file. */
export function toBmp(path: string, bytes: Uint8Array, size: Size): Uint8Array {
  if (path.endsWith('.bmp')) return bytes;
  const raster = path.endsWith('.jpg') ? decodeJpeg(bytes) : decodePng(bytes);
  return withHeaders(toRows(raster, size), size);
}

/** The pixels of the picture, stretched to the size, from the bottom up. */
function toRows(raster: Raster, { width, height }: Size): Uint8Array {
  const { pixels } = raster;
  const rows = new Uint8Array(width * height * CHANNELS);
  let write = 0;
  for (let y = height - 1; y >= 0; y--) {
    const rowStart = Math.floor((y * raster.height) / height) * raster.width;
    for (let x = 0; x < width; x++) {
      const read = (rowStart + Math.floor((x * raster.width) / width)) * CHANNELS;
      rows[write++] = pixels[read + 2] ?? 0;
      rows[write++] = pixels[read + 1] ?? 0;
      rows[write++] = pixels[read] ?? 0;
      rows[write++] = pixels[read + 3] ?? 0;
    }
  }
  return rows;
}

function withHeaders(content: Uint8Array, { width, height }: Size): Uint8Array {
  const file = Buffer.alloc(FILE_HEADER_BYTES);
  file.write('BM');
  file.writeUInt32LE(FILE_HEADER_BYTES + INFO_HEADER_BYTES + content.length, 2);
  file.writeUInt32LE(FILE_HEADER_BYTES + INFO_HEADER_BYTES, 10);

  const info = Buffer.alloc(INFO_HEADER_BYTES);
  info.writeUInt32LE(INFO_HEADER_BYTES, 0);
  info.writeInt32LE(width, 4);
  info.writeInt32LE(height, 8);
  info.writeUInt16LE(1, 12);
  info.writeUInt16LE(CHANNELS * 8, 14);
  info.writeUInt32LE(BIT_FIELDS, 16);
  info.writeUInt32LE(content.length, 20);
  for (const [index, mask] of MASKS.entries()) info.writeUInt32LE(mask, 40 + 4 * index);
  info.writeUInt32LE(SRGB, 56);
  return Buffer.concat([file, info, content]);
}

import type { Size } from '../../../common/geometry/shapes';

/**
 * The largest picture that is decoded, in pixels: that of the browser's largest canvas, and four times what devices
 * take. A file of a few kilobytes may claim more, and would take all the memory.
 */
const MOST_PIXELS = 16384 ** 2;
const HEAD_BYTES = 32;

/** Decodes a picture whole. Fails for a file that is none, and for one that is too large. */
export async function decodePicture(file: Blob): Promise<ImageBitmap> {
  const { width, height } = await readClaimedSize(file);
  if (width * height > MOST_PIXELS) throw new Error(`a picture of ${width} × ${height} is too large`);
  return createImageBitmap(file);
}

/** Reads how large a file says that it is. Fails for all formats that no device takes, also where a browser knows them. */
async function readClaimedSize(file: Blob): Promise<Size> {
  const head = new DataView(await file.slice(0, HEAD_BYTES).arrayBuffer());
  if (head.byteLength < HEAD_BYTES) return { width: 0, height: 0 };
  switch (head.getUint16(0)) {
    case 0x8950:
      return { width: head.getUint32(16), height: head.getUint32(20) };
    case 0xffd8:
      return readJpegSize(new DataView(await file.arrayBuffer()));
    case 0x424d:
      // The oldest kind of BMP has short numbers. In the others, a negative height means that the top row comes first.
      return head.getUint32(14, true) === 12
        ? { width: head.getUint16(18, true), height: head.getUint16(20, true) }
        : { width: Math.abs(head.getInt32(18, true)), height: Math.abs(head.getInt32(22, true)) };
    default:
      throw new Error('the file is no PNG, JPEG or BMP');
  }
}

/** Finds the size behind the other segments of a JPEG file, such as a colour profile. */
function readJpegSize(file: DataView): Size {
  for (let at = 2; at + 9 <= file.byteLength; ) {
    const marker = file.getUint16(at);
    const isSize = marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);
    if (isSize) return { width: file.getUint16(at + 7), height: file.getUint16(at + 5) };
    // Decoders skip whatever stands between two segments, and some markers have no segment.
    if (marker <= 0xff00 || marker === 0xffff) at += 1;
    else if (marker === 0xff01 || (marker >= 0xffd0 && marker <= 0xffd8)) at += 2;
    else at += 2 + file.getUint16(at + 2);
  }
  return { width: 0, height: 0 };
}

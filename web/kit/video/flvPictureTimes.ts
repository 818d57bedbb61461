const FILE_HEADER_BYTES = 13;
const TAG_HEADER_BYTES = 11;
/** Each tag ends with its length. */
const TRAILER_BYTES = 4;
const VIDEO_TAG = 9;
const PICTURE_PACKET = 1;

/** "FLV" */
const FILE_MARK = 0x464c56;

/**
 * Lists the times of the pictures in a piece of a stream, in its own milliseconds. A piece that does not consist of whole
 * tags gives none.
 */
export function listFlvPictureTimes(piece: ArrayBuffer): number[] {
  const view = new DataView(piece);
  const timesMs: number[] = [];
  const isBeginning = view.byteLength >= FILE_HEADER_BYTES && view.getUint32(0) >>> 8 === FILE_MARK;
  let at = isBeginning ? FILE_HEADER_BYTES : 0;
  while (at + TAG_HEADER_BYTES < view.byteLength - TRAILER_BYTES) {
    const [kind, dataBytes] = [view.getUint8(at), view.getUint32(at) & 0xffffff];
    const data = at + TAG_HEADER_BYTES;
    if (kind === VIDEO_TAG && view.getUint8(data + 1) === PICTURE_PACKET) {
      // Three bytes, and then a fourth that stands before them.
      const time = view.getUint32(at + 4);
      timesMs.push(((time >>> 8) | (time << 24)) >>> 0);
    }
    at = data + dataBytes + TRAILER_BYTES;
  }
  return at === view.byteLength ? timesMs : [];
}

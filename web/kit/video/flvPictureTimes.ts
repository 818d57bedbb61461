const FILE_HEADER_BYTES = 13;
const TAG_HEADER_BYTES = 11;
/** The length of the number at the end of each tag, which repeats the tag's length. */
const TRAILER_BYTES = 4;
const VIDEO_TAG = 9;
const PICTURE_PACKET = 1;
/** How many bytes of a tag tell what it is: its own head, and the first two of its data. */
const HEAD_BYTES = TAG_HEADER_BYTES + 2;

/** The text "FLV", as a number. */
const FILE_MARK = 0x464c56;

/**
 * Makes the function that lists the times of the pictures in each further piece of one stream, in its own milliseconds.
 * A picture counts as soon as its head is there, whichever way the stream was cut.
 */
export function createPictureTimeReader(): (piece: ArrayBuffer) => number[] {
  let cutHead = new Uint8Array();
  let bytesToSkip = 0;

  return (piece) => {
    const bytes = new Uint8Array(cutHead.length + piece.byteLength);
    bytes.set(cutHead);
    bytes.set(new Uint8Array(piece), cutHead.length);
    const view = new DataView(bytes.buffer);
    const timesMs: number[] = [];
    let at = bytesToSkip;
    while (at + HEAD_BYTES <= view.byteLength) {
      if (view.getUint32(at) >>> 8 === FILE_MARK) {
        at += FILE_HEADER_BYTES;
        continue;
      }
      const [kind, dataBytes] = [view.getUint8(at), view.getUint32(at) & 0xffffff];
      if (kind === VIDEO_TAG && view.getUint8(at + TAG_HEADER_BYTES + 1) === PICTURE_PACKET) {
        // The time has three bytes, and then a fourth that stands before them.
        const time = view.getUint32(at + 4);
        timesMs.push(((time >>> 8) | (time << 24)) >>> 0);
      }
      at += TAG_HEADER_BYTES + dataBytes + TRAILER_BYTES;
    }
    bytesToSkip = Math.max(0, at - view.byteLength);
    cutHead = bytes.slice(at);
    return timesMs;
  };
}

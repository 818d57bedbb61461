import { EdidTimingStandard, InterlaceMode } from '../../../web/veskos/foundation/enums/timing';
import type { Timing, TimingAxis } from '../../../web/veskos/foundation/types/timing';
import { refuse } from '../Refusal';
import { getPixelClockHz } from './timings';

// EDID 1.4, of which only the base block is written. Its first descriptor holds the preferred timing.

const BLOCK_BYTES = 128;
const HEADER = [0, 255, 255, 255, 255, 255, 255, 0];
const DESCRIPTORS_AT = 54;
const DESCRIPTOR_BYTES = 18;
const EXTENSION_COUNT_AT = 126;
const NAME_LENGTH = 13;
const CLOCK_UNIT_HZ = 10_000;
const MOST_12_BITS = 0xfff;
const MOST_16_BITS = 0xffff;

/** The identity: maker "ZZZ", product 1, no serial number, made in 2020, version 1.4. */
const IDENTITY = [0x6b, 0x5a, 1, 0, 0, 0, 0, 0, 1, 30, 1, 4];
/** The display: digital with 8 bits, no stated size, gamma 2.2, sRGB with a native timing; then the sRGB primaries. */
const DISPLAY = [0xa0, 0, 0, 120, 0x06, 0xee, 0x91, 0xa3, 0x54, 0x4c, 0x99, 0x26, 0x0f, 0x50, 0x54];
/** No established timings, and eight unused standard timings. */
const NO_OTHER_TIMINGS = [0, 0, 0, ...Array<number>(16).fill(1)];

const DESCRIPTOR = { name: 0xfc, dummy: 0x10 };
const FLAG = { interlaced: 0x80, separateSync: 0x18, verticalPositive: 0x04, horizontalPositive: 0x02 };

export function writeEdid(timing: Timing, name: string): Uint8Array {
  const text = `${name.replace(/[^ -~]/g, '?').slice(0, NAME_LENGTH)}\n`.padEnd(NAME_LENGTH).slice(0, NAME_LENGTH);
  const dummy = [0, 0, 0, DESCRIPTOR.dummy, ...Array<number>(DESCRIPTOR_BYTES - 4).fill(0)];
  const block = new Uint8Array(BLOCK_BYTES);
  block.set([
    ...HEADER,
    ...IDENTITY,
    ...DISPLAY,
    ...NO_OTHER_TIMINGS,
    ...writeTiming(timing),
    ...[0, 0, 0, DESCRIPTOR.name, 0, ...Buffer.from(text)],
    ...dummy,
    ...dummy,
  ]);
  block[BLOCK_BYTES - 1] = -sum(block);
  return block;
}

/** Reads the preferred timing. Refuses anything but a whole and sound EDID. */
export function readEdid(bytes: Uint8Array): Timing {
  const blockCount = (bytes[EXTENSION_COUNT_AT] ?? 0) + 1;
  if (bytes.length !== blockCount * BLOCK_BYTES || HEADER.some((byte, at) => bytes[at] !== byte))
    refuse('no EDID file');
  for (let start = 0; start < bytes.length; start += BLOCK_BYTES) {
    if (sum(bytes.subarray(start, start + BLOCK_BYTES)) % 256 !== 0) refuse('the EDID has a wrong checksum');
  }

  const at = (offset: number) => bytes[DESCRIPTORS_AT + offset] ?? 0;
  const clockHz = (at(0) | (at(1) << 8)) * CLOCK_UNIT_HZ || refuse('the EDID has no preferred timing');
  const toAxis = (first: number, frontPorch: number, sync: number, positiveFlag: number): TimingAxis => {
    const addTime = at(first) | ((at(first + 2) >> 4) << 8);
    const blanking = at(first + 1) | ((at(first + 2) & 0xf) << 8);
    return { addTime, frontPorch, sync, syncPolarity: at(17) & positiveFlag ? 1 : 0, totalTime: addTime + blanking };
  };
  const highBits = (place: number) => (at(11) >> place) & 0b11;
  const horizontal = toAxis(2, at(8) | (highBits(6) << 8), at(9) | (highBits(4) << 8), FLAG.horizontalPositive);
  const vertical = toAxis(
    5,
    (at(10) >> 4) | (highBits(2) << 4),
    (at(10) & 0xf) | (highBits(0) << 4),
    FLAG.verticalPositive,
  );
  const interlaced = at(17) & FLAG.interlaced ? InterlaceMode.Interlaced : InterlaceMode.LineByLine;
  // The file counts the lines of one field without its half line, and a timing counts those of the whole picture.
  if (interlaced) Object.assign(vertical, { addTime: vertical.addTime * 2, totalTime: vertical.totalTime * 2 + 1 });

  const hBlank = horizontal.totalTime - horizontal.addTime;
  const timing = { refresh: 1, interlaced, standardType: EdidTimingStandard.NoStandard, horizontal, vertical, hBlank };
  return { ...timing, refresh: Math.round((clockHz / getPixelClockHz(timing)) * 100) / 100 };
}

function writeTiming(timing: Timing): number[] {
  const { horizontal: h, vertical: v, interlaced } = timing;
  const clock = Math.round(getPixelClockHz(timing) / CLOCK_UNIT_HZ);
  const lengths = (axis: TimingAxis, halvings = 0) => {
    const [active, blanking] = [axis.addTime >> halvings, (axis.totalTime - axis.addTime) >> halvings];
    if (Math.max(active, blanking) > MOST_12_BITS || clock > MOST_16_BITS)
      refuse('the timing does not fit into an EDID');
    return [active, blanking, ((active >> 8) << 4) | (blanking >> 8)];
  };
  const flags =
    FLAG.separateSync |
    (interlaced ? FLAG.interlaced : 0) |
    (v.syncPolarity ? FLAG.verticalPositive : 0) |
    (h.syncPolarity ? FLAG.horizontalPositive : 0);
  // The block keeps only the low byte of each entry.
  return [
    ...[clock, clock >> 8],
    ...lengths(h),
    ...lengths(v, interlaced ? 1 : 0),
    ...[h.frontPorch, h.sync, (v.frontPorch << 4) | (v.sync & 0xf)],
    ((h.frontPorch >> 8) << 6) | ((h.sync >> 8) << 4) | ((v.frontPorch >> 4) << 2) | (v.sync >> 4),
    ...[0, 0, 0, 0, 0, flags],
  ];
}

const sum = (bytes: Uint8Array) => bytes.reduce((total, byte) => total + byte, 0);

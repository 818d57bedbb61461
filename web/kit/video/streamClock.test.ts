import { expect, test } from 'vitest';
import { FLV_HEADER, toCodecTag, toFrameTag } from '../../../simulator/preview/flv';
import { createPictureTimeReader } from './flvPictureTimes';
import { StreamClock } from './StreamClock';

const toPiece = (...tags: Buffer[]) => new Uint8Array(Buffer.concat(tags)).buffer;

test('only the pictures of a stream have a time, however it is cut into pieces', () => {
  const sets = { sequence: Buffer.alloc(9), picture: Buffer.alloc(4) };
  const [first, late] = [40, 0x12345678].map((timeMs) =>
    toFrameTag({ isKey: timeMs === 40, slice: Buffer.alloc(70) }, timeMs),
  ) as [Buffer, Buffer];
  const stream = toPiece(FLV_HEADER, toCodecTag(sets, 40), first, late);
  for (const length of [stream.byteLength, 40, 7, 1]) {
    const listTimes = createPictureTimeReader();
    const times: number[] = [];
    for (let at = 0; at < stream.byteLength; at += length) times.push(...listTimes(stream.slice(at, at + length)));
    expect(times).toEqual([40, 0x12345678]);
  }
});

test('the lag counts from the picture that came quickest, also over a new connection', () => {
  const clock = new StreamClock();
  clock.beginConnection();
  clock.noteArrival(5000, 1300);
  clock.noteArrival(5040, 1040);
  clock.noteArrival(9000, 8000);
  expect(clock.getLagMs(5040, 3540)).toBe(2500);
  // The page was busy when the next connection began.
  clock.beginConnection();
  clock.noteArrival(20_000, 16_900);
  expect(clock.getLagMs(20_000, 17_000)).toBe(1000);
});

test('a device that counts its time anew is not taken to be late', () => {
  const clock = new StreamClock();
  clock.noteArrival(90_000, 1000);
  clock.beginConnection();
  clock.noteArrival(0, 60_000);
  clock.noteArrival(40, 60_050);
  expect(clock.getLagMs(40, 60_060)).toBe(20);
});

test('a device whose clock is slower does not seem late after hours, and a picture that is late still does', () => {
  const clock = new StreamClock();
  const lags: number[] = [];
  let [pictureMs, nowMs] = [0, 0];
  for (; nowMs < 8 * 3_600_000; nowMs += 1000) {
    // It counts 60 pictures a second where there are 59.94.
    pictureMs = nowMs * 0.999;
    clock.noteArrival(pictureMs, nowMs);
    lags.push(clock.getLagMs(pictureMs, nowMs));
  }
  expect(Math.max(...lags)).toBeLessThan(1500);
  expect(clock.getLagMs(pictureMs - 3000, nowMs)).toBeGreaterThan(3000);
});

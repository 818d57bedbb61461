/*
 * Checks, on plain values, how a picture is fitted to the limits of a device before an upload. The
 * first two tests build a crop record through `propose`, and the second turns that record into
 * what would be sent. The other two compare fixed sizes and names with the results of the limit,
 * space and name helpers. No device or store is started.
 */
import { expect, test } from 'vitest';
import { CropEditMode } from '../../foundation/enums/source';
import { UploadErrorType as Flaw } from '../../foundation/enums/timing';
import { findSizeFlaw } from './checkPictures';
import { buildCropRecords, toUploadRecord } from './cropRecords';
import { estimatePictureMB, type PictureLimits } from './pictureLimits';
import { pictureBaseName } from './uploadPicture';

const file = new File(['picture'], 'Wall.png');
const LIMITS: PictureLimits = {
  minWidth: 64,
  minHeight: 64,
  maxWidth: 3840,
  maxHeight: 2160,
  unlimitedMax: false,
  maxCount: 64,
  alignmentWidth: 16,
};
/**
 * Each call may bring its own limits. `expect.unreachable` throws, so the result is never
 * undefined for the callers.
 */
const propose = (width: number, height: number, limits = LIMITS) => {
  const [record] = buildCropRecords([{ file, size: { width, height } }], limits);
  return record ?? expect.unreachable();
};

test('a picture is scaled in proportion, and cropped to the largest part that fits', () => {
  const { cropCrop, scaleCrop } = propose(7680, 4320);
  expect([cropCrop, scaleCrop]).toEqual([
    { x: 0, y: 0, width: 3840, height: 2160 },
    { width: 3840, height: 2160 },
  ]);
  // The width decides: 512 / 1920 is a smaller ratio than 512 / 1080, and 1080 × 512 / 1920 gives
  // 288.
  expect(propose(1920, 1080, { ...LIMITS, maxWidth: 512, maxHeight: 512 }).scaleCrop).toEqual({
    width: 512,
    height: 288,
  });
  // 1500 × 900 is 1,350,000 pixels, over the 1,000,000 allowed, so the sides of 1000 replace 3840
  // × 2160. The height of 900 already fits and stays.
  const productLimit = { productValue: 1_000_000, productWidth: 1000, productHeight: 1000 };
  expect(propose(1500, 900, { ...LIMITS, productLimit }).cropCrop).toMatchObject({ width: 1000, height: 900 });
});

test('a file is sent as it is only when all of it was kept', () => {
  const whole = propose(1920, 1080);
  // `toEqual` passes over undefined properties, but a `cut` with a value would fail here.
  expect(toUploadRecord(whole)).toEqual({ file, size: { width: 1920, height: 1080 }, pictureId: undefined });
  const part = { ...whole, cropCrop: { x: 10, y: 0, width: 1000, height: 1080 } };
  expect(toUploadRecord(part)).toMatchObject({ size: { width: 1000 }, cut: { from: { x: 10 }, to: { height: 1080 } } });
  // In this mode the narrower `cropCrop` is ignored. The whole picture goes to `scaleCrop`, which
  // is still 1920 × 1080, so nothing is cut.
  expect(toUploadRecord({ ...part, operateType: CropEditMode.trim }).cut).toBeUndefined();
});

test('a special limit allows a long side only beside a short one', () => {
  const specialLimit = { width: { max: 2048, maxHeight: 8192 }, height: { max: 2048, maxWidth: 8192 } };
  const limits = { ...LIMITS, maxWidth: 8192, maxHeight: 8192, specialLimit };
  const check = (width: number, height: number) => findSizeFlaw({ width, height }, limits);
  expect([check(8192, 2048), check(8000, 8000), check(10, 10)]).toEqual([undefined, undefined, undefined]);
  // The first two are one pixel over 2048 beside a side of 8192, once in each direction. The third
  // is wider than 8192, which no height makes up for.
  expect([check(8192, 2049), check(2049, 8192), check(8193, 1)]).toEqual(Array(3).fill(Flaw.overFileSize));
});

test('a name and the space of a picture are those that a device counts', () => {
  // Three digits allow a difference below 0.0005. Four bytes for each of the 10,000 pixels,
  // divided by 1,048,576, would be about 0.0381 and fail.
  expect(estimatePictureMB({ width: 1000, height: 10 })).toBeCloseTo(0.039, 3);
  // Only the last extension is taken off before the name is shortened, so the eleventh character
  // and `.final` are both lost to the length.
  expect(pictureBaseName(`${'图'.repeat(11)}.final.png`)).toBe('图'.repeat(10));
  expect(pictureBaseName('Wall.final.png')).toBe('Wall.final');
});

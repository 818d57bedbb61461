/*
 * Exercises the firmware package reader and the option lists of a factory reset. The sound package
 * comes from the simulator's writer, and the other packages are derived from it by changing bytes,
 * cutting it or swapping its list of images. A damaged image must only turn `bln` to false, while
 * a damaged head must reject the whole read.
 */
import { expect, test } from 'vitest';
import { writeUpgradePackage } from '../../../simulator/model/nodes/upgradePackage';
import { resetOptionsForMode } from './resetOptions';
import { readPackageSection, UpgradePackageReader } from './upgradePackage';

const DESCRIPTION = { version: 'V2.0.0', modelId: 29711 };
const SOUND = new Uint8Array(writeUpgradePackage(DESCRIPTION));

/** Makes the same package with another list of images. */
function withImages(change: (images: { size: number }[]) => object[]): Uint8Array {
  // The first text begins after the four opening letters, and the second directly where the first
  // ends.
  const first = readPackageSection(SOUND, 4);
  const second = readPackageSection(SOUND, first.dataIndex + first.dataLength);
  const images = JSON.parse(atob(second.dataStr)).systemImages;
  const list = Buffer.from(btoa(JSON.stringify({ systemImages: change(images) })));
  const length = Buffer.alloc(4);
  length.writeInt32LE(list.length);
  const imageBytes = SOUND.subarray(second.dataIndex + second.dataLength);
  // Cutting at `dataIndex - 4` also drops the old list's length, which the new one replaces. The
  // image bytes stand twice, so a list of two equal sizes finds an intact image at both offsets.
  // An empty list leaves them unread.
  return new Uint8Array(Buffer.concat([SOUND.subarray(0, second.dataIndex - 4), length, list, imageBytes, imageBytes]));
}

// The reader starts at offset 4 and never compares the opening letters, so zeroing them changes
// nothing. Sizes told as texts must become numbers before they are added to the offset. A missing
// size becomes NaN, which equals no length, so that image counts as broken.
test.for([
  ['that is sound', SOUND, true],
  ['whose first letters are others', Uint8Array.from(SOUND, (byte, at) => (at < 4 ? 0 : byte)), true],
  ['with a changed image', Uint8Array.from(SOUND, (byte, at) => (at === SOUND.length - 1 ? 0 : byte)), false],
  ['that was cut', SOUND.subarray(0, -1), false],
  ['that has no images', withImages(() => []), true],
  ['with two images, told as texts', withImages(([one]) => [{ size: `${one?.size}` }, { size: `${one?.size}` }]), true],
  ['with an image of no size', withImages(() => [{}]), false],
] as const)('of a package %s the description is read, and whether its images are intact', async ([, bytes, bln]) => {
  expect(await UpgradePackageReader(bytes)).toEqual({ data: DESCRIPTION, bln });
});

// With 6 bytes the length at offset 4 is incomplete. Without the first four bytes, letters of the
// description are read as a length, which runs far past the end.
test.for([SOUND.subarray(0, 6), SOUND.subarray(0, 60), SOUND.subarray(4), new Uint8Array()])(
  'a package without its head cannot be read: case %#',
  async (bytes) => {
    await expect(UpgradePackageReader(bytes)).rejects.toThrow();
  },
);

test('each way of a factory reset says what is kept', () => {
  // Folds each option into one signed number: its type when switched on, the negative when off.
  const listOn = (mode: number | string) => resetOptionsForMode(mode).map(({ type, para }) => (para ? type : -type));
  expect([1, 2, 3].map(listOn)).toEqual([
    [-1, 2, 3, 4, 5],
    [1, 2],
    [-1, -2],
  ]);
  // The text '2' is converted to a number, and 0 has no entry, so both end at the list of mode 2.
  expect(['2', 0].map(listOn)).toEqual([listOn(2), listOn(2)]);
});

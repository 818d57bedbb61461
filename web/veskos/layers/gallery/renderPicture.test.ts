import { afterEach, expect, test, vi } from 'vitest';
import { readImageSize } from './renderPicture';

afterEach(() => vi.unstubAllGlobals());

const SIDE = 23_000;
const be16 = (value: number) => [value >> 8, value & 255];
const le16 = (value: number) => [value & 255, value >> 8];
const bytes = (...parts: (number | number[] | string)[]) => {
  const head = parts.flatMap((part) => (typeof part === 'string' ? [...Buffer.from(part, 'latin1')] : part));
  return new File([Uint8Array.from([...head, ...Array(40).fill(0)])], 'a.png');
};

test.each([
  ['PNG', bytes(0x89, 'PNG\r\n\x1a\n', [0, 0, 0, 13], 'IHDR', 0, 0, be16(SIDE), 0, 0, be16(SIDE))],
  ['BMP', bytes('BM', Array(12).fill(0), [40, 0, 0, 0], le16(SIDE), 0, 0, le16(0x10000 - SIDE), 0xff, 0xff)],
  ['old BMP', bytes('BM', Array(12).fill(0), [12, 0, 0, 0], le16(SIDE), le16(SIDE))],
  [
    'JPEG with a profile and stray bytes',
    bytes(
      [0xff, 0xd8, 0xff, 0xe2, 0, 6, 0xff, 0xc0, 1, 1, 7, 0, 0xff, 0xff, 1],
      [0xff, 0xc2, 0, 17, 8],
      be16(SIDE),
      be16(SIDE),
    ),
  ],
  ['GIF', bytes('GIF89a', le16(10), le16(10))],
  ['WebP', bytes('RIFF', [0, 0, 0, 0], 'WEBPVP8X')],
])('a small %s file that claims half a gigapixel is never decoded', async (_, file) => {
  const decode = vi.fn();
  vi.stubGlobal('createImageBitmap', decode);
  expect(await readImageSize(file)).toEqual({ width: 0, height: 0 });
  expect(decode).not.toHaveBeenCalled();
});

test('of many pictures only two are in the memory at once', async () => {
  let open = 0;
  let most = 0;
  vi.stubGlobal('createImageBitmap', async () => {
    most = Math.max(most, ++open);
    await Promise.resolve();
    return { width: 8192, height: 4, close: () => open-- };
  });
  const sizes = await Promise.all(Array.from({ length: 10 }, () => readImageSize(new Blob(['x']))));
  expect([most, open, sizes.at(-1)]).toEqual([2, 0, { width: 8192, height: 4 }]);
});

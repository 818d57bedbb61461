/*
 * Checks the BMP that `toBmp` makes of a small JPEG by sampling one pixel in each colour area, and
 * that a JPEG without its end is refused.
 */
import { expect, it } from 'vitest';
import { toBmp } from './bmp';

/** A picture of 20 x 12 pixels: #e02020 beside #2040e0, above white. */
const JPEG = Buffer.from(
  '/9j/2wBDAAMCAgMCAgMDAwMEAwMEBQgFBQQEBQoHBwYIDAoMDAsKCwsNDhIQDQ4RDgsLEBYQERMUFRUVDA8XGBYUGBIUFRT/2wBDAQMEBAUEBQ' +
    'kFBQkUDQsNFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBQUFBT/wAARCAAMABQDASIAAhEBAxEB/8QAFwAB' +
    'AQEBAAAAAAAAAAAAAAAAAAkDBf/EACQQAAEBBgYDAAAAAAAAAAAAAAAEAQIDBxEYBggSVqXTFVFj/8QAFgEBAQEAAAAAAAAAAAAAAAAABwQG/8' +
    'QAKBEAAgEDAQUJAAAAAAAAAAAAAQIEAAYRQQMFEiEiFRdRUlORodHS/9oADAMBAAIRAxEAPwDeyqc2zeURdxx1+Rud0dXEfcwVqdbSjfKofTPs' +
    'VkBZbUp7WltNhAMzKV6uYwSDpwnOVGtbG57pm3ZDSDORVVWD9AIOQGGrMMYY6eHOpJ2LTw2RyyHvBWwCT3j729LZ+zfujHseP5j8fVf/2Q==',
  'base64',
);
const SIZE = { width: 20, height: 12 };

it.each([
  [2, 1, [0xe0, 0x20, 0x20]],
  [18, 2, [0x20, 0x40, 0xe0]],
  [12, 10, [0xff, 0xff, 0xff]],
])('turns a JPEG into a BMP with the right colour at %i, %i', (x, y, colour) => {
  const rows = toBmp('a.jpg', JPEG, SIZE).subarray(-SIZE.width * SIZE.height * 4);
  // Rows run from the bottom up, so pixel 2, 1 lies in row 10 of the content: (10 * 20 + 2) * 4 =
  // byte 808. Blue comes first there, and red two bytes on.
  const at = ((SIZE.height - 1 - y) * SIZE.width + x) * 4;
  // A byte beyond the end becomes NaN, which fails the comparison below.
  const errors = colour.map((value, channel) => Math.abs(value - (rows[at + 2 - channel] ?? Number.NaN)));
  expect(Math.max(...errors)).toBeLessThan(12);
});

it('refuses a JPEG that is cut off', () => {
  expect(() => toBmp('a.jpg', JPEG.subarray(0, -20), SIZE)).toThrow('damaged');
});

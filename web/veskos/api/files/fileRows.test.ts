/*
 * Checks how folder entries become rows, how rows sort and how sizes read. Entries from one helper
 * pass through `toFileRows`, whose rows the last test hands to `sortRows`.
 */
import { expect, test } from 'vitest';
import { sortRows, toFileRows, toSizeText } from './fileRows';

const MIB = 1024 ** 2;
const entry = (name: string, size = 1, updateTime = 0, isDir = false) => ({
  filePath: `E:\\show\\${name}`,
  size,
  updateTime,
  isDir,
});

test('a folder shows what may be chosen, in the order of its listing', () => {
  // `c.txt` drops out before the numbering, so `b.dat` gets 2, not 3. The folder needs no
  // extension.
  const entries = [entry('A.BIN'), entry('c.txt'), entry('edid', 0, 0, true), entry('b.dat')];
  expect(toFileRows(entries, { extensions: ['bin', 'dat'] }).map(({ index, filePath }) => [index, filePath])).toEqual([
    [0, 'A.BIN'],
    [1, 'edid'],
    [2, 'b.dat'],
  ]);
  // The limit is inclusive and binds pictures alone: `z.JPG` just fits, and `y.txt` stays at twice
  // the size.
  const large = [entry('x.png', 2 * MIB), entry('y.txt', 2 * MIB), entry('z.JPG', MIB)];
  expect(toFileRows(large, { maxPictureBytes: MIB })).toMatchObject([
    { filePath: 'y.txt', type: 'txt', isImage: false },
    { filePath: 'z.JPG', type: 'jpg', isImage: true, path: '/shell/disk-pictures/E%3A%5Cshow%5Cz.JPG' },
  ]);
});

// 512 is below every unit and falls back to KB: 512 / 1024 = 0.5.
test.for([
  [0, '- -'],
  [512, '0.5KB'],
  [1536, '1.5KB'],
  [MIB, '1.0MB'],
  [1024 * MIB, '1.0G'],
] as const)('%i bytes read "%s"', ([bytes, text]) => {
  expect(toSizeText(bytes)).toBe(text);
});

test('rows without a size or time have a fixed place in every order', () => {
  const rows = toFileRows([entry('b', 2, 5), entry('d', 0, 0, true), entry('c', 1), entry('a', 2, 7)], {});
  const order = (...by: [key: 'size' | 'updateTime', isDescending: boolean]) =>
    sortRows(rows, ...by)
      .map(({ filePath }) => filePath)
      .join('');
  // `a` and `b` tie at size 2 and stand by name in both directions, since descending order negates
  // only the size comparison.
  expect([order('size', false), order('size', true), order('updateTime', false)]).toEqual(['dcab', 'abcd', 'cdba']);
});

import { expect, test } from 'vitest';
import { pickLowestColorDepth } from './colourDepth';

test.each([
  ['the least of a list, in which "as the signal" counts as 8 bits', { tagValueEnum: [255, 10] }, 8],
  ['the other name of the list', { tagValueEnums: [12, 10] }, 10],
  ['the range, where the list has no depth', { tagValueEnum: [3], tagValueMin: 10, tagValueMax: 12 }, 10],
  ['a range without an end', { tagValueMin: 12, tagValueMax: 0 }, 12],
  ['no range that ends before it begins', { tagValueMin: 12, tagValueMax: 8 }, undefined],
  ['nothing', {}, undefined],
])('the least depth comes from %s', (_from, allowed, expected) => {
  expect(pickLowestColorDepth(allowed)).toBe(expected);
});

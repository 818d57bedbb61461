/*
 * Checks that short digits are doubled, so "1" becomes 11, which is 17.
 */
import { expect, test } from 'vitest';
import { hexToRgb } from './cssColours';

test.for([
  ['#1aF', 'rgb(17,170,255)'],
  ['#11AAff', 'rgb(17,170,255)'],
  ['1aF', ''],
  ['#12345', ''],
])('%s is %s', ([color = '', expected]) => {
  expect(hexToRgb(color)).toBe(expected);
});

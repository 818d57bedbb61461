/*
 * Checks that parts are compared as numbers, so 10 exceeds 9, and that a third part is ignored.
 */
import { expect, test } from 'vitest';
import { compareVersion } from './compareVersion';

test.for([
  ['10.0', '9.0', 1],
  ['V1.9.3 (build 77)', '1.10', -1],
  ['2.1', '2.1.9', 0],
  ['7', '8', 0],
  ['1.0', '8', -1],
  [' ', '1.0', 2],
] as const)('version %s against %s gives %i', ([a, b, order]) => {
  expect(compareVersion(a, b)).toBe(order);
});

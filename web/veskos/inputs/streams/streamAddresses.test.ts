/*
 * Checks which addresses a stream may go to and come from; an empty one is allowed for the sender
 * alone.
 */
import { expect, test } from 'vitest';
import { isDestination, isSender } from './streamAddresses';

test.for([
  ['239.0.20.5', true],
  ['10.255.255.254', true],
  ['127.0.0.1', false],
  ['0.1.2.3', false],
  ['10.255.255.255', false],
  ['192.168.1.0', false],
  ['192.168..1', false],
  ['', false],
] as const)('a stream to %s: %s', ([address, isPossible]) => {
  expect(isDestination(address)).toBe(isPossible);
});

test.for([
  ['', true],
  ['0.0.0.0', true],
  ['10.0.0.7', true],
  ['10.0..7', false],
  ['10.0.0.256', false],
] as const)('a stream from "%s": %s', ([address, isPossible]) => {
  expect(isSender(address)).toBe(isPossible);
});

/*
 * Checks both stages of an entry: `typeOctet` corrects at each keystroke but lets the first octet
 * stand as 05, and `settleOctets` gives the final form.
 */
import { expect, it } from 'vitest';
import { joinOctets, settleOctets, splitAddress, typeOctet } from './octets';

it.each([
  [1, '300', 1, '10.255.3.4'],
  [0, '0', 1, '1.2.3.4'],
  [0, '05', 0, '05.2.3.4'],
  [2, '05', 1, '10.2.0.4'],
  [3, '1234', 1, '10.2.3.123'],
  [0, '', 1, '.2.3.4'],
  [1, '２０', 1, '10.20.3.4'],
  [1, '2a', 1, undefined],
  [0, '1.2', 1, undefined],
])('typing into octet %d the text %j with the minimum %d gives %s', (index, text, firstMin, address) => {
  expect(typeOctet(splitAddress('10.2.3.4'), index, text, firstMin)?.join('.')).toBe(address);
});

// In the first row 0 rises to the minimum 1, 05 becomes 5, 300 falls to 255, and the empty fourth
// octet leaves the last dot.
it.each([
  ['0.05.300.', 'ip', '1.5.255.'],
  ['0.0.0.0', 'gateway', '1.0.0.0'],
  ['0.0.0.0', 'subnet', '0.0.0.0'],
  ['1.2.3.4.5', 'ip', '1.2.3.4'],
  ['1.2', 'ip', '1.2..'],
  ['...', 'ip', ''],
] as const)('settles %s of the kind %s as %j', (address, type, settled) => {
  expect(joinOctets(settleOctets(splitAddress(address), type, 1))).toBe(settled);
});

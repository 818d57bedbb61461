/*
 * Runs the check of fixed addresses over a table of three addresses and the fields expected to be
 * wrong.
 */
import { expect, test } from 'vitest';
import { findAddressFlaws } from './addressFlaws';

test.for([
  ['192.168.50.3', '255.255.255.0', '192.168.50.1', []],
  ['10.1.2.3', '255.0.0.0', '10.200.0.1', []],
  ['172.16.5.4', '255.255.255.252', '172.16.5.5', ['ip']],
  ['192.168.50.3', '255.0.255.0', '192.168.50.1', ['netmask']],
  ['192.168.50.3', '0.0.0.0', '192.168.50.1', ['netmask']],
  ['192.168.50.3', '255.255.255.0', '192.168.51.1', ['gateway']],
  ['192.168.50.3', '255.255.255.0', '', ['gateway']],
  ['192.168.50.255', '255.255.255.0', '192.168.50.1', ['ip']],
  ['239.0.0.1', '255.255.255.0', '239.0.0.2', ['ip', 'gateway']],
  ['10..0.1', '', '', ['ip', 'netmask', 'gateway']],
] as const)('%s with %s and %s has wrong: %j', ([ip, netmask, gateway, flaws]) => {
  // The order counts: ip, netmask, gateway.
  expect(Object.keys(findAddressFlaws({ ip, netmask, gateway }))).toEqual(flaws);
});

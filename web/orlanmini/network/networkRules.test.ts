/*
 * Pins down the rules for addresses, masks, DNS pairs and default values, without drawing a form.
 * Functions that judge get text as typed and give a verdict; the others give filled-in or tidied
 * values, or undefined where the DNS settings should stay as they are.
 */
import { expect, test } from 'vitest';
import { AutoDnsMode, DhcpMode } from '../../veskos/foundation/enums/ports';
import {
  checkDnsPair,
  DEFAULT_DNS_PAIR,
  defaultGatewayFor,
  dnsForManualMode,
  dnsOnDhcpChange,
  isSameSubnet24,
  isSubnetConsistent,
  isValidHostIp,
  isValidNetmask,
  normalizeManualDns,
  padAddressParts,
  toPlainAddress,
} from './networkRules';

const { dynamic } = DhcpMode;

// With the default limit, the first number may not be 0, 127 or above 223, and the last may not be
// 1 or 255. One zero in front of the first number passes, two do not. A space at the end is
// refused.
test.for([
  ['192.168.0.10', true],
  ['223.1.1.2', true],
  ['01.2.3.4', true],
  ['10.012.099.100', true],
  ['001.2.3.4', false],
  ['192.168.0.1', false],
  ['192.168.0.255', false],
  ['127.0.0.2', false],
  ['0.1.1.2', false],
  ['224.1.1.2', false],
  ['10.0.0.2 ', false],
  ['10.0.256.2', false],
  ['10.0.2', false],
] as const)('%s can name a machine: %s', ([text, isValid]) => {
  expect(isValidHostIp(text)).toBe(isValid);
});

test('a stream may go to a group of machines, but not back to its own', () => {
  expect([isValidHostIp('224.1.1.2', 255), isValidHostIp('127.1.1.2', 255)]).toEqual([true, false]);
});

test('a mask is one row of ones', () => {
  const masks = ['255.255.255.0', '255.255.254.0', '255.128.0.0', '254.0.0.0', '128.0.0.0', '255.255.255.254'];
  // All ones and all zeros are refused as well as gaps: 253 is 11111101 in binary, so a zero
  // stands before the last one.
  const others = ['255.255.255.255', '0.0.0.0', '255.0.255.0', '255.255.0.128', '0.255.0.0', '255.253.0.0', '255.0.0'];
  expect(masks.filter((text) => !isValidNetmask(text))).toEqual([]);
  // filter also passes the index, so a second parameter added to isValidNetmask would receive it
  // here.
  expect(others.filter(isValidNetmask)).toEqual([]);
});

// Spaces around an address are ignored when the two are compared. A malformed pair counts as
// invalid even when both are equal.
test.for([
  ['', ' ', undefined],
  ['9.9.9.9', '', undefined],
  ['9.9.9.9', ' 9.9.9.9', 'duplicate'],
  ['9.9.9', '9.9.9', 'invalid-ipv4'],
  ['9.9.9.9', '1.1.1.1x', 'invalid-ipv4'],
] as const)('the DNS servers "%s" and "%s" are %s', ([preferred, alternate, flaw]) => {
  expect(checkDnsPair(preferred, alternate)).toBe(flaw);
});

test('an address belongs to the network of its gateway by its first three numbers, or by its mask', () => {
  expect(isSameSubnet24('192.168.0.5', '192.168.0.1')).toBe(true);
  expect(isSameSubnet24('192.168.000.5', '192.168.0.1')).toBe(false);
  expect(isSubnetConsistent('192.168.0.10', '255.255.0.0', '192.168.7.1')).toBe(true);
  expect(isSubnetConsistent('192.168.0.10', '255.255.255.0', '192.168.7.1')).toBe(false);
  expect(isSubnetConsistent('192.168.0.10', '255.255.255.', '192.168.0.1')).toBe(false);
});

// An empty part is filled where it stands, and missing ones at the end. An address that is too
// short is returned unchanged by the other two functions.
test('what was left out is filled in', () => {
  expect(padAddressParts(['10', '1']).join('.')).toBe('10.1.0.0');
  expect(padAddressParts(['10', '', '1']).join('.')).toBe('10.0.1.0');
  expect([defaultGatewayFor('192.168.3.77'), defaultGatewayFor('192.168')]).toEqual(['192.168.3.1', '192.168']);
  expect([toPlainAddress(' 01.012.0.099'), toPlainAddress('10.1')]).toEqual(['1.12.0.99', '10.1']);
});

test('a fixed address gets DNS servers of its own, which nobody shares', () => {
  const manual = { autoDNS: AutoDnsMode.no, dns: DEFAULT_DNS_PAIR };
  const first = dnsOnDhcpChange(dynamic, DhcpMode.static, AutoDnsMode.yes);
  expect(first).toEqual(manual);
  first?.dns?.pop();
  expect(dnsForManualMode(AutoDnsMode.no)?.dns).toEqual(DEFAULT_DNS_PAIR);
  expect(dnsOnDhcpChange(DhcpMode.static, dynamic, AutoDnsMode.yes)).toBeUndefined();

  const settings = { dhcp: DhcpMode.static, ip: '', netmask: '', gateway: '', autoDNS: AutoDnsMode.yes };
  // Blank servers are replaced by the default pair, but a single one is kept, trimmed and followed
  // by an empty second. With DHCP nothing is changed.
  expect(normalizeManualDns({ ...settings, dns: [' ', ''] })).toEqual(manual);
  expect(normalizeManualDns({ ...settings, dns: [' 9.9.9.9'] })).toEqual({ ...manual, dns: ['9.9.9.9', ''] });
  expect(normalizeManualDns({ ...settings, dhcp: dynamic, dns: [] })).toBeUndefined();
});

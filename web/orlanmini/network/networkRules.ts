// The rules for the addresses that are typed for a network port, and the tables from which its form draws the rows.
import type { IpType } from '../../kit/controls/ipInput';
import { AutoDnsMode, DhcpMode } from '../../veskos/foundation/enums/ports';
import { NETWORK_DEFAULTS } from '../../veskos/foundation/tables/networkDefaults';
import type { PageMessageId } from '../messages/lookup';

export interface NetworkSettings {
  dhcp: DhcpMode;
  /** The addresses, which may be half-typed, as "192.168..1", or empty. */
  ip: string;
  netmask: string;
  gateway: string;
  autoDNS: AutoDnsMode;
  /** The preferred server and the alternate one. Either may be empty. */
  dns: string[];
  /** What the settings belong to, as the owner names it. */
  interfaceId?: string | number;
}

type DnsSettings = Partial<Pick<NetworkSettings, 'autoDNS' | 'dns'>>;
export type DnsErrorKind = keyof typeof DNS_ERROR_MESSAGES;

const HOST = { lowestLast: 2, highestLast: 254, highestFirst: 223, loopbackFirst: 127 } as const;
const NETMASK_STEP_VALUES = [254, 252, 248, 240, 224, 192, 128, 0];
const DNS_EMPTY_TEXT = '--';
const OCTET_COUNT = 4;
const OCTET_MAX = 255;

const LARGE_NUMBER = '1\\d\\d|2[0-4]\\d|25[0-5]';
const IPV4_TEXT_PATTERN = new RegExp(`^(\\d{1,2}|${LARGE_NUMBER})(\\.(0?\\d{1,2}|${LARGE_NUMBER})){3}$`);

export const DEFAULT_DNS_PAIR: readonly string[] = [NETWORK_DEFAULTS.dnsDefVal, '8.8.8.8'];

/** Gives the default servers as a pair that the caller may change. */
const copyDefaultDns = () => [...DEFAULT_DNS_PAIR];

export const NETWORK_FORM_DEFAULTS: Readonly<NetworkSettings> = {
  dhcp: DhcpMode.static,
  ip: NETWORK_DEFAULTS.ipDefVal,
  netmask: NETWORK_DEFAULTS.maskDefVal,
  gateway: NETWORK_DEFAULTS.gatewayDefVal,
  autoDNS: AutoDnsMode.no,
  dns: copyDefaultDns(),
};

/** Whether each field is valid. */
export const NETWORK_VERIFY_INITIAL = { ip: true, netmask: true, gateway: true, dnsPrimary: true, dnsSecondary: true };

export type NetworkVerifyState = typeof NETWORK_VERIFY_INITIAL;

export const DNS_ERROR_MESSAGES = {
  'invalid-ipv4': 'device-info-network-dns-invalid1',
  duplicate: 'device-info-network-dns-duplicate',
} as const;

export const DHCP_MODE_OPTIONS = [
  { value: DhcpMode.static, labelId: 'device-info-network-static' },
  { value: DhcpMode.dynamic, labelId: 'device-info-network-dynamic' },
] as const;

export const DNS_MODE_OPTIONS = [
  { value: AutoDnsMode.no, labelId: 'device-info-network-static' },
  { value: AutoDnsMode.yes, labelId: 'device-info-network-auto' },
] as const;

interface NetworkField {
  key: 'ip' | 'netmask' | 'gateway';
  labelId: PageMessageId;
  errorId: PageMessageId;
  inputId: string;
  isRequired: boolean;
  isOffForVirtualDevice: boolean;
  ipType: `${IpType}`;
}

export const NETWORK_FIELDS: readonly NetworkField[] = [
  {
    key: 'ip',
    labelId: 'device-info-network-ip',
    errorId: 'device-info-network-errorMsg4',
    inputId: 'inputIp',
    isRequired: true,
    isOffForVirtualDevice: false,
    ipType: 'ip',
  },
  {
    key: 'netmask',
    labelId: 'device-info-network-mask',
    errorId: 'device-info-network-errorMsg2',
    inputId: 'inputMask',
    isRequired: true,
    isOffForVirtualDevice: true,
    ipType: 'subnet',
  },
  {
    key: 'gateway',
    labelId: 'device-info-network-gateway',
    errorId: 'device-info-network-errorMsg3',
    inputId: 'inputGateway',
    isRequired: false,
    isOffForVirtualDevice: true,
    ipType: 'gateway',
  },
];

/** The fields of the servers, in the order of `dns`. */
export const DNS_FIELDS = [
  { key: 'dnsPrimary', labelId: 'device-info-network-dns-primary', inputId: 'inputDnsPrimary' },
  { key: 'dnsSecondary', labelId: 'device-info-network-dns-secondary', inputId: 'inputDnsSecondary' },
] as const;

export const isIpv4Text = (text: string): boolean => IPV4_TEXT_PATTERN.test(text);

const toNumbers = (address: string) => address.split('.').map(Number);

/** The address without leading zeros, which other software would take for octal numbers. */
export function toPlainAddress(text: string): string {
  const trimmed = text.trim();
  return isIpv4Text(trimmed) ? toNumbers(trimmed).join('.') : trimmed;
}

export function isValidHostIp(text: string, firstMax: number = HOST.highestFirst): boolean {
  if (!isIpv4Text(text)) return false;
  const [first = 0, , , last = 0] = toNumbers(text);
  if (first < 1 || first > firstMax || first === HOST.loopbackFirst) return false;
  return last >= HOST.lowestLast && last <= HOST.highestLast;
}

/** Whether a text is a mask: a row of ones and then a row of zeros, with some of both. */
export function isValidNetmask(text: string): boolean {
  if (!isIpv4Text(text)) return false;
  const numbers = toNumbers(text);
  const place = numbers.findIndex((number) => number !== OCTET_MAX);
  if (numbers[0] === 0 || place === -1) return false;
  return NETMASK_STEP_VALUES.includes(numbers[place] ?? 0) && numbers.slice(place + 1).every((number) => number === 0);
}

/** Whether two addresses are in the same network. All numbers but the last are compared, as they are written. */
export function isSameSubnet24(ip: string, gateway: string): boolean {
  const others = gateway.split('.');
  return ip
    .split('.')
    .slice(0, -1)
    .every((octet, at) => octet === others[at]);
}

/** Says whether the mask puts the address and the gateway into one network. */
export function isSubnetConsistent(ip: string, netmask: string, gateway: string): boolean {
  const [own, mask, router] = [ip, netmask, gateway].map((text) => {
    const octets = text.split('.');
    return octets.length === OCTET_COUNT && octets.every((octet) => /^\d+$/.test(octet))
      ? octets.map(Number)
      : undefined;
  });
  if (!own || !mask || !router) return false;
  return mask.every((bits, at) => ((own[at] ?? 0) & bits) === ((router[at] ?? 0) & bits));
}

export const isIncompleteAddress = (text: string): boolean => {
  const octets = text.split('.');
  return octets.length < OCTET_COUNT || octets.includes('');
};

export function padAddressParts(octets: readonly string[], count = OCTET_COUNT): string[] {
  const missing = Array.from({ length: Math.max(0, count - octets.length) }, () => '0');
  return [...octets.map((octet) => octet || '0'), ...missing];
}

export function defaultGatewayFor(ip: string): string {
  const octets = ip.split('.');
  return octets.length === OCTET_COUNT ? [...octets.slice(0, -1), '1'].join('.') : ip;
}

export const isStaticDhcp = (dhcp: DhcpMode): boolean => dhcp === DhcpMode.static;

/** The DNS settings after a change of the address mode. With a fixed address nobody names the servers. */
export function dnsOnDhcpChange(previous: DhcpMode, next: DhcpMode, autoDNS: AutoDnsMode): DnsSettings | undefined {
  const losesServers = previous === DhcpMode.dynamic && isStaticDhcp(next) && autoDNS !== AutoDnsMode.no;
  return losesServers ? { autoDNS: AutoDnsMode.no, dns: copyDefaultDns() } : undefined;
}

export const dnsForManualMode = (autoDNS: AutoDnsMode): DnsSettings | undefined =>
  autoDNS === AutoDnsMode.no ? { dns: copyDefaultDns() } : undefined;

export const dnsForAutoMode = (autoDNS: AutoDnsMode): DnsSettings | undefined =>
  autoDNS === AutoDnsMode.yes ? { dns: ['', ''] } : undefined;

/** Sets right what cannot be: a fixed address with automatic DNS servers. The servers stay, if there are any. */
export function normalizeManualDns({ dhcp, autoDNS, dns }: NetworkSettings): DnsSettings | undefined {
  if (!isStaticDhcp(dhcp) || autoDNS === AutoDnsMode.no) return undefined;
  const servers = DNS_FIELDS.map((_, at) => dns?.[at]?.trim() ?? '');
  return { autoDNS: AutoDnsMode.no, dns: servers.some(Boolean) ? servers : copyDefaultDns() };
}

export const dnsDisplayText = (text?: string | null): string => text?.trim() || DNS_EMPTY_TEXT;

/** Checks both servers, which may also be missing. */
export function checkDnsPair(preferred: string, alternate: string): DnsErrorKind | undefined {
  const servers = [preferred, alternate].map((server) => server.trim()).filter(Boolean);
  if (!servers.every(isIpv4Text)) return 'invalid-ipv4';
  return servers.length === 2 && servers[0] === servers[1] ? 'duplicate' : undefined;
}

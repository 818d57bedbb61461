// What becomes of the network form when something is typed. The functions give a new state or a verdict.
import { AutoDnsMode, DhcpMode } from '../../veskos/foundation/enums/ports';
import {
  checkDnsPair,
  DNS_FIELDS,
  type DnsErrorKind,
  dnsForAutoMode,
  dnsForManualMode,
  dnsOnDhcpChange,
  isIncompleteAddress,
  isIpv4Text,
  isSameSubnet24,
  isStaticDhcp,
  isSubnetConsistent,
  isValidHostIp,
  isValidNetmask,
  NETWORK_VERIFY_INITIAL,
  type NetworkSettings,
  type NetworkVerifyState,
  normalizeManualDns,
  toPlainAddress,
} from './networkRules';

export interface NetworkFormState {
  values: NetworkSettings;
  /** The address mode before the newest change. */
  previousMode: DhcpMode;
  /** Whether the operator has changed something since the settings were loaded. To change it back does not end this. */
  isEdited: boolean;
  verify: NetworkVerifyState;
}

export interface NetworkFormRules {
  /** The rules. With "deviceInfo" a gateway may lie in any network, and each address has to be typed whole. */
  applyRulesMode: 'legacy' | 'deviceInfo';
  /** The highest number with which an address may begin. */
  firstMax: number;
  supportDns: boolean;
}

const ADDRESSES = ['ip', 'netmask', 'gateway'] as const;

export function loadSettings(record: NetworkSettings): NetworkFormState {
  return {
    values: { ...record, ...normalizeManualDns(record) },
    previousMode: record.dhcp ?? DhcpMode.static,
    isEdited: false,
    verify: NETWORK_VERIFY_INITIAL,
  };
}

/** Takes over settings from other code. Only what the operator changes counts as an edit. */
export function mergeSettings(state: NetworkFormState, given: Partial<NetworkSettings>): NetworkFormState {
  const values = { ...state.values, ...given };
  return {
    ...state,
    values: { ...values, ...normalizeManualDns(values) },
    previousMode: 'dhcp' in given ? (given.dhcp ?? DhcpMode.static) : state.previousMode,
  };
}

/** Takes over what the operator has changed, with all that follows from it. */
export function onNetworkValuesChange(
  state: NetworkFormState,
  change: Partial<NetworkSettings>,
  record: NetworkSettings,
): NetworkFormState {
  const values = { ...state.values, ...change };
  const { dhcp, autoDNS, dns } = values;
  if (change.dhcp !== undefined) {
    const servers = dnsOnDhcpChange(state.previousMode, dhcp, autoDNS);
    return { ...state, values: { ...values, ...servers }, previousMode: dhcp, isEdited: true };
  }
  if (change.autoDNS !== undefined) {
    if (change.dns) return { ...state, values };
    const isRefused = isStaticDhcp(dhcp ?? DhcpMode.static) && autoDNS === AutoDnsMode.yes;
    const servers = isRefused
      ? { autoDNS: AutoDnsMode.no, ...normalizeManualDns(values) }
      : (dnsForManualMode(autoDNS) ?? dnsForAutoMode(autoDNS));
    return { ...state, values: { ...values, ...servers }, isEdited: true };
  }
  const isNewServer = change.dns && DNS_FIELDS.some((_, at) => (dns?.[at] ?? '') !== (record.dns?.[at] ?? ''));
  const typed = ADDRESSES.filter((key) => key in change);
  const isNew = isNewServer || typed.some((key) => (values[key] ?? '') !== (record[key] ?? ''));
  return {
    ...state,
    values,
    isEdited: state.isEdited || isNew,
    // A changed address has no verdict until the next check.
    verify: { ...state.verify, ...Object.fromEntries(typed.map((key) => [key, true])) },
  };
}

export function findDnsError({ autoDNS, dns }: NetworkSettings, rules: NetworkFormRules): DnsErrorKind | undefined {
  if (!rules.supportDns || autoDNS !== AutoDnsMode.no) return undefined;
  return checkDnsPair(dns?.[0] ?? '', dns?.[1] ?? '');
}

/** Checks the three addresses by themselves. */
export function checkAddresses({ ip, netmask, gateway }: NetworkSettings, rules: NetworkFormRules) {
  const isStrict = rules.applyRulesMode === 'deviceInfo';
  const isTyped = (address: string) => !isStrict || !isIncompleteAddress(address);
  return {
    ip: isTyped(ip) && isValidHostIp(ip, rules.firstMax),
    netmask: isTyped(netmask) && isValidNetmask(netmask),
    gateway: !gateway || (isIpv4Text(gateway) && (isStrict || isSameSubnet24(ip, gateway))),
  };
}

/** Says whether the mask parts a device from its gateway. Only the "legacy" rules ask for it. */
export const isGatewayApart = ({ ip, netmask, gateway }: NetworkSettings, { applyRulesMode }: NetworkFormRules) =>
  applyRulesMode === 'legacy' && Boolean(gateway) && !isSubnetConsistent(ip, netmask, gateway);

export const toPlainSettings = (values: NetworkSettings): NetworkSettings => ({
  ...values,
  ip: toPlainAddress(values.ip),
  netmask: toPlainAddress(values.netmask),
  gateway: toPlainAddress(values.gateway),
  dns: values.dns?.map(toPlainAddress),
});

/** The settings to save. With DHCP the addresses in the fields mean nothing, since the server gives others. */
export const toSubmittedSettings = (values: NetworkSettings, { interfaceId }: NetworkSettings): NetworkSettings => ({
  ...values,
  interfaceId,
  ...(!isStaticDhcp(values.dhcp) && { ip: '', netmask: '', gateway: '' }),
});

/** The settings of a network port that nobody has changed. */
export const NETWORK_DEFAULTS = {
  DHCPDefVal: 0,
  ipDefVal: '192.168.0.10',
  maskDefVal: '255.255.255.0',
  gatewayDefVal: '192.168.0.1',
  dnsDefVal: '1.1.1.1',
} as const;

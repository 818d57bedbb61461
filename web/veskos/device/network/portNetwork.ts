// The addresses of a single network port, such as one that carries a video stream.
import type { Failure } from '../../api/client/serviceReply';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { InterfaceRecord } from '../../foundation/types/interface';

export interface PortNetwork {
  dhcp: DhcpMode;
  ip: string;
  netmask: string;
  gateway: string;
}

export function toPortNetwork({ netInfo }: Pick<InterfaceRecord, 'netInfo'>): PortNetwork | undefined {
  if (!netInfo) return undefined;
  const { dhcp = DhcpMode.static, ip = '', netmask = '', gateway = '' } = netInfo;
  return { dhcp, ip, netmask, gateway };
}

const STATIC = { dhcp: DhcpMode.static, netmask: '255.255.255.0', gateway: '192.168.50.1' };

export const OPT_NETWORK_DEFAULTS: Readonly<Record<PortRole, PortNetwork>> = {
  [PortRole.main]: { ...STATIC, ip: '192.168.50.3' },
  [PortRole.backup]: { ...STATIC, ip: '192.168.50.4' },
};

/** The settings that a form has while the network gives the addresses. */
export const DYNAMIC_NETWORK_DEFAULT: PortNetwork = { dhcp: DhcpMode.dynamic, ip: '', netmask: '', gateway: '' };

const OCCUPIED = 'manage param invalid: Network ip has been occupied';

/** Whether another machine has the address that was sent. */
export const isAddressOccupied = ({ code, message }: Failure) =>
  code === ReplyCode.badParameter && message === OCCUPIED;

// The addresses of the two optical ports that a stream travels through.
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { setInterfaceIp } from '../../api/endpoints/interfaceStreams';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage } from '../../foundation/messages/lookup';

export interface PortNetwork {
  dhcp: DhcpMode;
  ip: string;
  netmask: string;
  gateway: string;
}

const STATIC = { dhcp: DhcpMode.static, netmask: '255.255.255.0', gateway: '192.168.50.1' };

export const OPT_NETWORK_DEFAULTS: Readonly<Record<PortRole, PortNetwork>> = {
  [PortRole.main]: { ...STATIC, ip: '192.168.50.3' },
  [PortRole.backup]: { ...STATIC, ip: '192.168.50.4' },
};

/** What a form holds while the network gives the addresses. */
export const DYNAMIC_NETWORK_DEFAULT: PortNetwork = { dhcp: DhcpMode.dynamic, ip: '', netmask: '', gateway: '' };

const OCCUPIED = 'manage param invalid: Network ip has been occupied';

/** Whether another machine has the address that was sent. */
export const isAddressOccupied = ({ code, message }: Failure) =>
  code === ReplyCode.badParameter && message === OCCUPIED;

interface OptPorts {
  port: DeviceInterface;
  /** The one that carries the same stream. */
  other: DeviceInterface | undefined;
}

/**
 * Sends the addresses of one port, and tells how that went. An address that another machine has is given up, so the form
 * is reset; with any other refusal it keeps what was typed.
 */
export async function applyOptPortNetwork(
  { port: { sn, interfaceId }, other }: OptPorts,
  wanted: PortNetwork,
  resetNetworkInfo: () => void,
): Promise<boolean> {
  const tellConflict = () => toast.error(formatMessage({ id: 'device-info-network-errorMsg1' }));
  const ip = wanted.ip.trim();
  if (wanted.dhcp !== DhcpMode.dynamic && ip && ip === other?.netInfo?.ip.trim()) {
    tellConflict();
    return false;
  }
  const reply = await setInterfaceIp({ interfaceId, ...wanted, ip }, { sn });
  if (isSuccess(reply)) {
    toast.success(formatMessage({ id: 'device-info-network-successMsg' }));
    return true;
  }
  if (isAddressOccupied(reply)) {
    tellConflict();
    resetNetworkInfo();
  } else tellRefusal(sn, reply);
  return false;
}

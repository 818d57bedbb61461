import type { Body } from '../../../web/veskos/api/contract/index';
import { AutoDnsMode, DhcpMode } from '../../../web/veskos/foundation/enums/ports';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { DevicePort } from '../../../web/veskos/foundation/types/deviceSettings';
import { listTakenAddresses } from '../desk/consoleNetwork';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';

/** What a device keeps of its network port. Simulated devices answer on loopback addresses, whatever stands here. */
export type PortSettings = Omit<DevicePort, 'mac'>;

type Wanted = Body<'PUT node/ethernet'>['ethernet']['infos'][number];

const FACTORY_NETWORK = '192.168.0';
const LEASED_NETWORK = '10.0.0';

/** Makes the settings of a port. Every device is the same host in each network. */
const createPort = (network: string, loopbackIp: string) => ({
  ip: `${network}.${loopbackIp.split('.').at(-1)}`,
  netmask: '255.255.255.0',
  gateway: `${network}.1`,
});

export const seedPort = (loopbackIp: string): PortSettings => ({
  ...createPort(FACTORY_NETWORK, loopbackIp),
  dhcp: DhcpMode.static,
  autoDNS: AutoDnsMode.no,
  dns: ['1.1.1.1', '8.8.8.8'],
});

/** The settings that result. A DHCP server gives out addresses, and may name itself as the DNS server. */
export function applyPort(state: ServiceState, { baseInfo, networkPort }: DeviceState, wanted: Wanted): PortSettings {
  const { dhcp, autoDNS, dns } = wanted;
  const isLeased = dhcp === DhcpMode.dynamic;
  const { ip, netmask, gateway } = isLeased ? createPort(LEASED_NETWORK, baseInfo.ip) : wanted;
  if (!ip || !netmask) refuse('a static port needs an address and a mask');
  if (!isLeased && autoDNS === AutoDnsMode.yes) refuse('only a DHCP server names DNS servers');
  if (ip !== networkPort.ip && listTakenAddresses(state).includes(ip)) refuse(ip, ReplyCode.addressInUse);
  return { dhcp, ip, netmask, gateway, autoDNS, dns: autoDNS === AutoDnsMode.yes ? [gateway, ''] : dns };
}

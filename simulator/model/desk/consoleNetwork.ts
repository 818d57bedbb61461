/*
 * Works out the Ethernet settings of the console from a request and refuses addresses that
 * something else in the network has. The result is returned and the state stays as it is, so a
 * refusal leaves nothing half changed. The same collection of addresses, with the network ports of
 * devices and console added, serves the check for a device's own port.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import { EthernetPort, NetworkPortMode } from '../../../web/veskos/foundation/enums/consoleSettings';
import { DhcpMode } from '../../../web/veskos/foundation/enums/ports';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import type { EthernetPortSettings, EthernetSettings } from '../../../web/veskos/foundation/types/consoleSettings';
import { refuse } from '../Refusal';
import type { ServiceState } from '../state';

type Wanted = Body<'PUT vexhub/video-station/system/ethernet'>['ethernet'];

/**
 * The last number of a port's address: the first is for a static port, the second stands in for
 * what a DHCP server would lease.
 */
const FACTORY_HOST = 10;
const LEASED_HOST = 120;

/** Makes an Ethernet port in a network of its own. */
const createPort = (index: EthernetPort, dhcp: DhcpMode): EthernetPortSettings => ({
  index,
  ip: `192.168.${index}.${dhcp === DhcpMode.dynamic ? LEASED_HOST : FACTORY_HOST}`,
  netmask: '255.255.255.0',
  gateway: `192.168.${index}.1`,
  dhcp,
});

export const DEFAULT_PORTS = [
  createPort(EthernetPort.ethernetPortOne, DhcpMode.static),
  createPort(EthernetPort.ethernetPortTwo, DhcpMode.static),
];

/** The settings that result. A single entry is for the port of its `index`, or else for port one. */
export function applyEthernet(state: ServiceState, { mode, infos: wanted }: Wanted): EthernetSettings {
  const isBackup = mode === NetworkPortMode.backup;
  const infos = state.consoleSystem.ethernet.infos.map((port) => {
    // In backup mode both ports take the settings of port one, and so end up with the same
    // address.
    const source = isBackup ? EthernetPort.ethernetPortOne : port.index;
    // Several entries are found by their place in the list, not by their `index`. A single one
    // without an `index` counts as 0, and in backup mode it is used whatever its `index` says.
    const entry = wanted.length > 1 ? wanted[source] : wanted.find(({ index = 0 }) => isBackup || index === source);
    // A port that the request does not mention keeps its settings.
    if (!entry) return { ...port };
    // For a dynamic port the address sent along is ignored and a leased one is made up.
    const { ip, netmask, gateway, dhcp } = entry.dhcp === DhcpMode.dynamic ? createPort(source, entry.dhcp) : entry;
    if (!ip || !netmask) refuse('a static port needs an address and a mask');
    return { index: port.index, ip, netmask, gateway, dhcp };
  });

  // The console's present addresses are not in this list, so a port may keep its own or take over
  // that of the other port.
  const taken = listOtherAddresses(state);
  for (const { ip } of infos) {
    if (taken.includes(ip)) refuse(ip, ReplyCode.addressInUse);
    // Outside backup mode each address counts as taken for the next port, so two ports cannot
    // share one. In backup mode sharing is intended, and adding it would refuse the second port.
    if (!isBackup) taken.push(ip);
  }
  return { mode, infos };
}

/**
 * Leaves out the console's own ports and the network ports of devices, which `listTakenAddresses`
 * adds.
 */
function listOtherAddresses({ devices, cameras, mediaServers, otherConsoles }: ServiceState): string[] {
  const hosts = [...Object.values(devices).map(({ baseInfo }) => baseInfo), ...cameras, ...mediaServers];
  return [...hosts.map(({ ip }) => ip), ...otherConsoles.map(({ deviceIp }) => deviceIp)];
}

/** The addresses that a device cannot take for its network port. */
export const listTakenAddresses = (state: ServiceState): string[] => [
  ...listOtherAddresses(state),
  ...[...Object.values(state.devices).map(({ networkPort }) => networkPort), ...state.consoleSystem.ethernet.infos].map(
    ({ ip }) => ip,
  ),
];

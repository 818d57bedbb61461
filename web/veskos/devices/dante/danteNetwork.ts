// The network settings of a Dante module: its mode, and the addresses of its two ports.
import { hasPart } from '../../../common/isEqual';
import type { ListedDevice } from '../../api/client/send';
import { cancelledReply, type Failure } from '../../api/client/serviceReply';
import { setInterfaceIp } from '../../api/endpoints/interfaceStreams';
import { postNodeDanteMode } from '../../api/endpoints/nodeCards';
import { lastingDevice } from '../../api/stores/terms';
import { confirmInterface } from '../../device/connectors/confirmInterface';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { findAddressFlaws } from '../../device/network/addressFlaws';
import { fillGateway } from '../../device/network/fillGateway';
import {
  DYNAMIC_NETWORK_DEFAULT,
  isAddressOccupied,
  OPT_NETWORK_DEFAULTS,
  type PortNetwork,
} from '../../device/network/portNetwork';
import { DanteMode } from '../../foundation/enums/audio';
import { DhcpMode, PortRole } from '../../foundation/enums/ports';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DanteInfo } from '../../foundation/types/deviceSettings';

export interface DanteSettings {
  mode: DanteMode;
  /** The addresses of the ports. A port without network settings is missing. */
  ports: Partial<Record<PortRole, PortNetwork>>;
}

const ROLES = [PortRole.main, PortRole.backup] as const;

/**
 * Lists the ports with addresses of their own. The second port has some only in redundant mode. Otherwise it leads to
 * the same network as the first.
 */
export const listPortsInUse = ({ mode, ports }: DanteSettings): PortRole[] =>
  ROLES.filter((role) => ports[role] && (role === PortRole.main || mode === DanteMode.redundancy));

const ADDRESSES = ['ip', 'netmask', 'gateway'] as const;

const isSameNetwork = (a: PortNetwork | undefined, b: PortNetwork | undefined) =>
  a === b || (a?.dhcp === b?.dhcp && ADDRESSES.every((field) => a?.[field].trim() === b?.[field].trim()));

export const hasDanteChanged = (stored: DanteSettings, wanted: DanteSettings) =>
  wanted.mode !== stored.mode ||
  listPortsInUse(wanted).some((role) => !isSameNetwork(stored.ports[role], wanted.ports[role]));

/** Gives the settings with which the module leaves the factory. */
export const resetDante = ({ ports }: DanteSettings): DanteSettings => ({
  mode: DanteMode.switch,
  ports: Object.fromEntries(ROLES.filter((role) => ports[role]).map((role) => [role, OPT_NETWORK_DEFAULTS[role]])),
});

export const isDanteAtDefaults = (shown: DanteSettings) =>
  shown.mode === DanteMode.switch &&
  listPortsInUse(shown).every((role) => isSameNetwork(shown.ports[role], OPT_NETWORK_DEFAULTS[role]));

/** Whether the ports have one address in redundant mode, in which they are in two networks. */
export function hasRedundancyConflict({ mode, ports }: DanteSettings): boolean {
  const [main, backup] = ROLES.map((role) => ports[role]);
  const areFixed = main?.dhcp === DhcpMode.static && backup?.dhcp === DhcpMode.static;
  const ip = main?.ip.trim();
  return mode === DanteMode.redundancy && areFixed && Boolean(ip) && ip === backup.ip.trim();
}

export const findPortFlaws = (network: PortNetwork | undefined) =>
  network?.dhcp === DhcpMode.static ? findAddressFlaws(fillGateway(network)) : {};

export function toAddressPayload(interfaceId: number, network: PortNetwork) {
  const { dhcp, ip, netmask, gateway } = fillGateway(network);
  return {
    interfaceId,
    ...(dhcp === DhcpMode.dynamic
      ? DYNAMIC_NETWORK_DEFAULT
      : { dhcp, ip: ip.trim(), netmask: netmask.trim(), gateway: gateway.trim() }),
  };
}

export type AddressPayload = ReturnType<typeof toAddressPayload>;

/**
 * Sends the addresses of the first port and then those of the second. A refusal ends it, and is given back.
 * `onOccupied` is told when it was for an address that another machine has.
 */
async function writeDantePortAddresses(
  device: ListedDevice,
  payloads: readonly (readonly [PortRole, AddressPayload])[],
  onOccupied: (role: PortRole) => void,
): Promise<Failure | undefined> {
  for (const [role, payload] of payloads) {
    const { interfaceId: id, ...network } = payload;
    const request = setInterfaceIp(payload, device);
    const failure = await confirmInterface({ sn: device.sn, id }, request, ({ netInfo }) => hasPart(netInfo, network));
    if (!failure) continue;
    if (isAddressOccupied(failure)) onOccupied(role);
    return failure;
  }
  return undefined;
}

interface DantePort {
  role: PortRole;
  interfaceId: number;
}

interface DanteChange {
  stored: DanteSettings;
  wanted: DanteSettings;
  /** The ports that get the addresses that are wanted for them. */
  roles: readonly PortRole[];
}

/**
 * Sends the new settings of the module. The second port takes addresses in redundant mode alone, so this mode is
 * switched on before them and off after them. When the addresses are refused, the old mode comes back: the new one
 * would take effect at some later restart. No report tells of the mode, and perhaps none of the addresses before the
 * restart, so all is read again whatever the outcome. Once the device has ended, all of it counts as cancelled.
 */
export async function writeDante(
  sn: string,
  ports: readonly DantePort[],
  { stored, wanted, roles }: DanteChange,
  onOccupied: (role: PortRole) => void,
): Promise<Failure | undefined> {
  const device = lastingDevice(sn);
  const idOf = (role: PortRole) => ports.find((port) => port.role === role)?.interfaceId ?? 0;
  const payloads = roles.flatMap((role) => {
    const network = wanted.ports[role];
    return network ? [[role, toAddressPayload(idOf(role), network)] as const] : [];
  });
  const writeMode = ({ mode: danteMode } = wanted) =>
    confirmOnDevices(
      [sn],
      DeviceStoreKey.danteInfo,
      postNodeDanteMode({ interfaceId: idOf(PortRole.main), danteMode }, device),
      () => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.danteInfo)?.danteMode === danteMode,
    );
  const writeAddresses = () => writeDantePortAddresses(device, payloads, onOccupied);
  const hasNewMode = wanted.mode !== stored.mode;
  const isRedundant = wanted.mode === DanteMode.redundancy;
  let failure = await (hasNewMode && isRedundant ? writeMode() : writeAddresses());
  if (!failure && hasNewMode) {
    failure = await (isRedundant ? writeAddresses() : writeMode());
    if (failure && isRedundant) await writeMode(stored);
  }
  await deviceManager.reloadSections(sn, [DeviceStoreKey.interfaceList, DeviceStoreKey.danteInfo]);
  return device.isStillMeant() ? failure : cancelledReply();
}

const toNumbers = (version: string) => (version.match(/\d+/g) ?? []).map(Number);

/** Whether the module has older firmware than the device can do with. */
export function needsDanteUpdate(sn: string, { danteVersion }: Pick<DanteInfo, 'danteVersion'>): boolean {
  const least = toNumbers(readDeviceXml(sn)?.feature()?.child('Dante')?.text('MinVersion') ?? '');
  const own = toNumbers(danteVersion);
  const differing = least.findIndex((part, at) => part !== (own[at] ?? 0));
  return own.length > 0 && differing >= 0 && (own[differing] ?? 0) < (least[differing] ?? 0);
}

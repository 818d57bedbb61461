import { isEqual } from '../../../../common/isEqual';
import { type AddressFlaws, findAddressFlaws } from '../../../device/network/addressFlaws';
import { fillGateway } from '../../../device/network/fillGateway';
import type { NetworkAddresses } from '../../../device/network/NetworkAddressForm';
import { EthernetPort, NetworkPortMode } from '../../../foundation/enums/consoleSettings';
import { DhcpMode } from '../../../foundation/enums/ports';
import type { EthernetPortSettings, EthernetSettings } from '../../../foundation/types/consoleSettings';

/** The number that stands for both ports in place of one. */
export const ALL_ETHERNET_PORTS = 255;
export type AppliedPorts = EthernetPort | typeof ALL_ETHERNET_PORTS;

/** The addresses of the console while they are edited. A port is edited while it differs from what the service has. */
export interface NetworkDraft {
  current: EthernetSettings;
  known: EthernetSettings;
}

const NO_ADDRESSES = { ip: '', netmask: '', gateway: '' };

const pickAddresses = (port: EthernetPortSettings | undefined) => ({
  ip: port?.ip ?? '',
  netmask: port?.netmask ?? '',
  gateway: port?.gateway ?? '',
});

const isBackup = ({ mode }: EthernetSettings) => mode === NetworkPortMode.backup;

export const isEdited = ({ current, known }: NetworkDraft, port: EthernetPort): boolean =>
  !isEqual(current.infos[port], known.infos[port]);

export const hasEdits = (draft: NetworkDraft): boolean => draft.known.infos.some((_, port) => isEdited(draft, port));

/** Whether both ports were given the same address, with which neither can be applied. */
export function isAddressRepeated({ current }: NetworkDraft): boolean {
  const [one, two] = current.infos;
  const areStatic = one?.dhcp === DhcpMode.static && two?.dhcp === DhcpMode.static;
  return !isBackup(current) && areStatic && one.ip !== '' && one.ip === two.ip;
}

/** Changes addresses in the draft. In backup mode the second port follows the first. */
function changePorts(
  settings: EthernetSettings,
  port: EthernetPort,
  change: (entry: EthernetPortSettings) => Partial<EthernetPortSettings>,
): EthernetSettings {
  return {
    ...settings,
    infos: settings.infos.map((entry) =>
      isBackup(settings) || entry.index === port ? { ...entry, ...change(entry), index: entry.index } : entry,
    ),
  };
}

/** Makes a record of both ports whole. They stand in their order, and need not say which they are. */
export const toBothPorts = ({ mode, infos }: EthernetSettings): EthernetSettings => ({
  mode,
  infos: [EthernetPort.ethernetPortOne, EthernetPort.ethernetPortTwo].map((index) => ({
    ...pickAddresses(infos[index]),
    dhcp: infos[index]?.dhcp ?? DhcpMode.dynamic,
    index,
  })),
});

/** Gives the settings after an application. The reply may hold the applied port alone. */
export function toApplied({ mode, infos }: EthernetSettings, known: EthernetSettings, ports: AppliedPorts) {
  const [only, ...others] = infos;
  if (!only || others.length > 0 || ports === ALL_ETHERNET_PORTS) return toBothPorts({ mode, infos });
  return { mode, infos: known.infos.map((entry) => (entry.index === ports ? { ...only, index: ports } : entry)) };
}

/** Takes what the service has now, and leaves alone what the operator has typed. */
export function followService(draft: NetworkDraft | undefined, known: EthernetSettings): NetworkDraft {
  if (!draft) return { current: known, known };
  const { ethernetPortOne, ethernetPortTwo } = EthernetPort;
  const isOneEdited = isEdited(draft, ethernetPortOne);
  // The second port of a pair has no addresses of its own.
  const isTwoEdited = isBackup(known) ? isOneEdited : !isBackup(draft.current) && isEdited(draft, ethernetPortTwo);
  const infos = known.infos.map((entry) => {
    if (!(entry.index === ethernetPortOne ? isOneEdited : isTwoEdited)) return entry;
    const typed = draft.current.infos[isBackup(known) ? ethernetPortOne : entry.index];
    return typed ? { ...typed, index: entry.index } : entry;
  });
  return { current: { mode: known.mode, infos }, known };
}

/** Gives up what was typed for a port. */
export function discardEdits({ current, known }: NetworkDraft, port: AppliedPorts): NetworkDraft {
  if (port === ALL_ETHERNET_PORTS || isBackup(known)) return { current: known, known };
  const infos = current.infos.map((entry) => (entry.index === port && known.infos[port]) || entry);
  return { current: { ...current, infos }, known };
}

export const typeAddress = (
  { current, known }: NetworkDraft,
  port: EthernetPort,
  part: Partial<NetworkAddresses>,
): NetworkDraft => ({ current: changePorts(current, port, () => part), known });

/** Turns to fixed addresses or to DHCP. Nothing is sent before it is applied. */
export function chooseDhcp({ current, known }: NetworkDraft, port: EthernetPort, dhcp: DhcpMode): NetworkDraft {
  const source = isBackup(current) ? EthernetPort.ethernetPortOne : port;
  return {
    current: changePorts(current, port, () => ({ ...pickAddresses(known.infos[source]), dhcp })),
    known,
  };
}

/** Gives the addresses after a change between backup and independent ports, which is sent at once. */
export function toPortMode({ known }: NetworkDraft, mode: NetworkPortMode): EthernetSettings {
  const [first] = known.infos;
  const firstDhcp = first?.dhcp ?? DhcpMode.dynamic;
  return {
    mode,
    infos: known.infos.map((entry) => {
      const isFirst = entry.index === EthernetPort.ethernetPortOne;
      if (mode === NetworkPortMode.backup) return { ...entry, ...pickAddresses(first), dhcp: firstDhcp };
      return { ...entry, ...pickAddresses(entry), dhcp: isFirst ? firstDhcp : DhcpMode.dynamic };
    }),
  };
}

type Application =
  | { settings: EthernetSettings; ports: AppliedPorts }
  | { flaws: AddressFlaws }
  /** Each address is sound, but they do not belong together. */
  | 'apart';

/** Gives what is to be sent for a port, or why nothing can be. */
export function toApplication({ current }: NetworkDraft, port: EthernetPort): Application {
  const source = isBackup(current) ? EthernetPort.ethernetPortOne : port;
  const ports = isBackup(current) ? ALL_ETHERNET_PORTS : port;
  const entry = current.infos[source];
  if (!entry) return { flaws: {} };
  if (entry.dhcp === DhcpMode.dynamic) {
    return { settings: changePorts(current, source, () => ({ ...NO_ADDRESSES, dhcp: DhcpMode.dynamic })), ports };
  }

  const filled = fillGateway(entry);
  const flaws = findAddressFlaws(filled);
  if (Object.keys(flaws).length === 0) {
    return { settings: changePorts(current, source, () => pickAddresses(filled)), ports };
  }
  const isOnlyApart = !flaws.ip && !flaws.netmask && !findAddressFlaws({ ...filled, ip: filled.gateway }).ip;
  return isOnlyApart ? 'apart' : { flaws };
}

/**
 * Gives the addresses that a port leaves the factory with. Gives nothing when the console does not say them, and one is
 * needed.
 */
export function toFactoryAddresses(
  { current, known }: NetworkDraft,
  port: EthernetPort,
  defaults: readonly (NetworkAddresses | undefined)[],
): { settings: EthernetSettings; ports: AppliedPorts } | undefined {
  const fixed = { dhcp: DhcpMode.static };
  if (!isBackup(current)) {
    // What is typed in the fields was not asked to be applied, and may be half an address.
    const addresses = defaults[port] ?? pickAddresses(known.infos[port]);
    return { settings: changePorts(current, port, () => ({ ...addresses, ...fixed })), ports: port };
  }
  const [first] = defaults;
  return first && { settings: changePorts(current, port, () => ({ ...first, ...fixed })), ports: ALL_ETHERNET_PORTS };
}

/** Gives the entries that a request holds. */
export const pickApplied = ({ mode, infos }: EthernetSettings, ports: AppliedPorts): EthernetSettings => ({
  mode,
  infos: ports === ALL_ETHERNET_PORTS ? infos : infos.filter(({ index }) => index === ports),
});

// The sockets of a device that belong to none of its cards, with their states.
import { describeGenlockConnector } from '../../device/connectors/genlockConnector';
import { ModelId } from '../../foundation/enums/device';
import { UsbLinkState, UsbPosition } from '../../foundation/enums/diagnostics';
import { InterfaceType, LinkState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  readDeviceBaseInfo,
  readDeviceInterfaceList,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord, UsbLink } from '../../foundation/types/device';
import type { PowerSupply } from '../../foundation/types/deviceMaintenance';
import type { NetPortRecord } from '../../foundation/types/topology';
import { updateNetportPanelStates } from '../monitor/monitoringRules';
import type { PanelSocket } from './layout/buildPanelLayout';
import { toInterfaceElementId } from './layout/panelLayout';
import type { PanelPicture } from './panelPicture';

const { ETH, Eth_1G, SDI_3G, power } = InterfaceType;

const read = <Key extends DeviceStoreKey>(sn: string, key: Key) => currentDeviceManager()?.getDeviceStoreByKey(sn, key);

const signalOf = (isOn: boolean) => (isOn ? 'haveSignal' : 'noSignal');

/** Lists the ports to which cabinets are connected. Those behind a fibre port are on other devices. */
const listNetPorts = (sn: string): (NetPortRecord & { uuid: string })[] =>
  (read(sn, DeviceStoreKey.netPortList) ?? [])
    .filter(({ fiberPortId }) => !fiberPortId)
    .map((port) => ({ ...port, uuid: `net-${port.netportID}` }));

const listPowers = (sn: string) => read(sn, DeviceStoreKey.deviceMonitorInfo)?.monitorStatus.powers ?? [];

/** Whether an entry is a fan. Some models list those of their power supplies beside the supplies. */
export const isFan = ({ customId }: PowerSupply) => customId.startsWith('fan-');

const numbered = (name: string, place: number, all: readonly unknown[]) =>
  all.length > 1 ? `${name} ${place + 1}` : name;

/**
 * Finds the element of the genlock connector. Where the console does not know its place, it may take that of an input,
 * which must stay.
 */
function findGenlockConnector(sn: string) {
  const connector = describeGenlockConnector(sn);
  const isTaken = readDeviceInterfaceList(sn).some(
    ({ slotId, modelId, interfaceIdObj }) =>
      toInterfaceElementId(slotId, modelId, interfaceIdObj.connectorId) === connector?.customId,
  );
  return isTaken ? undefined : connector;
}

const usbIdOf = ({ usbIdObj: { slotId, connectorId, type } }: UsbLink) => `${slotId}-${connectorId}-${type}`;

/** The single USB socket on the back of these models, which stands upright. It is there even if it is not reported. */
const UPRIGHT_USB = { id: 'usb-back', type: InterfaceType.USB3, label: 'USB3.0', rotate: 90 } as const;

function listBackUsbPorts({ usb = [], modelId }: DeviceRecord): PanelSocket[] {
  const ports = usb.filter(({ position }) => position !== UsbPosition.front);
  if (modelId === ModelId.Tavik) return [{ ...UPRIGHT_USB, ...(ports[0] && { id: usbIdOf(ports[0]) }) }];
  return ports.map((port, place, all) => ({
    id: usbIdOf(port),
    type: port.usbIdObj.type,
    label: numbered('USB', place, all),
  }));
}

/** Lists the sockets by the ids that the device itself gives them. */
export function listPanelSockets(sn: string): PanelSocket[] {
  const device = readDeviceBaseInfo(sn);
  if (!device) return [];
  const genlock = findGenlockConnector(sn);
  return [
    ...(device.network ?? []).map(({ networkportIdObj: { slotId, connectorId } }, place, all) => ({
      id: `${slotId}-${connectorId}-${ETH}`,
      type: ETH,
      label: numbered('LAN', place, all),
    })),
    ...listBackUsbPorts(device),
    ...(genlock ? [{ id: genlock.customId, type: SDI_3G, label: 'GENLOCK' }] : []),
    ...listPowers(sn)
      .filter((supply) => !isFan(supply))
      .map(({ customId }, place, all) => ({ id: customId, type: power, label: numbered('AC', place, all) })),
    ...listNetPorts(sn).map(({ uuid, netportIndex }) => ({ id: uuid, type: Eth_1G, label: `P${netportIndex + 1}` })),
  ];
}

export function showSocketStates(sn: string, picture: PanelPicture): void {
  const device = readDeviceBaseInfo(sn);
  if (!device) return;
  for (const { networkportIdObj, linkState } of device.network ?? []) {
    const { slotId, connectorId } = networkportIdObj;
    picture.updatePanelState(`${slotId}-${connectorId}-${ETH}`, signalOf(linkState === LinkState.normalLink));
  }
  for (const port of device.usb ?? []) {
    picture.updatePanelState(usbIdOf(port), signalOf(port.linkState === UsbLinkState.link));
  }
  const genlock = findGenlockConnector(sn);
  if (genlock) picture.updatePanelState(genlock.customId, signalOf(genlock.interfaceState === OnOff.on));
  for (const { customId, iSignal } of listPowers(sn)) picture.updatePanelState(customId, signalOf(Boolean(iSignal)));

  const ports = listNetPorts(sn);
  const statuses = ports.map(({ netportID, fiberPortId, linkState }) => ({
    netPortId: netportID,
    fiberPortId,
    status: linkState,
  }));
  const pairs = ports.flatMap(({ netportID, backupState }) => (backupState ? { backupNetportId: netportID } : []));
  updateNetportPanelStates(ports, 'uuid', { isAllBackup: false, pairs }, statuses, picture);
}

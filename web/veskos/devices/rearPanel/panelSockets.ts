// The sockets of a device that belong to none of its cards, and what they show.
import { describeGenlockConnector } from '../../device/connectors/genlockConnector';
import { UsbLinkState } from '../../foundation/enums/diagnostics';
import { InterfaceType, LinkState } from '../../foundation/enums/interface';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { NetPortRecord } from '../../foundation/types/topology';
import { updateNetportPanelStates } from '../monitor/monitoringRules';
import type { PanelSocket } from './layout/buildPanelLayout';
import type { PanelPicture } from './panelPicture';

const { ETH, Eth_1G, SDI_3G, power } = InterfaceType;

const read = <Key extends DeviceStoreKey>(sn: string, key: Key) => currentDeviceManager()?.getDeviceStoreByKey(sn, key);

const signalOf = (isOn: boolean) => (isOn ? 'haveSignal' : 'noSignal');

/** The ports to which cabinets are connected. Those behind a fibre port are on other devices. */
const listNetPorts = (sn: string): (NetPortRecord & { uuid: string })[] =>
  (read(sn, DeviceStoreKey.netPortList) ?? [])
    .filter(({ fiberPortId }) => !fiberPortId)
    .map((port) => ({ ...port, uuid: `net-${port.netportID}` }));

const listPowers = (sn: string) =>
  // The supplies of single cards are listed as fans as well.
  (read(sn, DeviceStoreKey.deviceMonitorInfo)?.monitorStatus.powers ?? []).filter(
    ({ customId }) => !customId.startsWith('fan-'),
  );

const numbered = (name: string, place: number, all: readonly unknown[]) =>
  all.length > 1 ? `${name} ${place + 1}` : name;

/** By the ids that the device itself gives them. */
export function listPanelSockets(sn: string): PanelSocket[] {
  const device = readDeviceBaseInfo(sn);
  if (!device) return [];
  const genlock = describeGenlockConnector(sn);
  return [
    ...(device.network ?? []).map(({ networkportIdObj: { slotId, connectorId } }, place, all) => ({
      id: `${slotId}-${connectorId}-${ETH}`,
      type: ETH,
      label: numbered('LAN', place, all),
    })),
    ...(device.usb ?? []).map(({ usbIdObj: { slotId, connectorId, type } }, place, all) => ({
      id: `${slotId}-${connectorId}-${type}`,
      type,
      label: numbered('USB', place, all),
    })),
    ...(genlock ? [{ id: genlock.customId, type: SDI_3G, label: 'GENLOCK' }] : []),
    ...listPowers(sn).map(({ customId }, place, all) => ({
      id: customId,
      type: power,
      label: numbered('AC', place, all),
    })),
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
  for (const { usbIdObj, linkState } of device.usb ?? []) {
    const { slotId, connectorId, type } = usbIdObj;
    picture.updatePanelState(`${slotId}-${connectorId}-${type}`, signalOf(linkState === UsbLinkState.link));
  }
  const genlock = describeGenlockConnector(sn);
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

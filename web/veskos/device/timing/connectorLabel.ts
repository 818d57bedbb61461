import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { getDeviceSlotData } from '../cards/slotData';

export const findInterface = (sn: string, interfaceId: number): InterfaceRecord | undefined =>
  readDeviceInterfaceList(sn).find((record) => record.interfaceId === interfaceId);

export const getConnectorTypeName = (type: InterfaceRecord['type'] | undefined) =>
  (type !== undefined && INTERFACE_TYPE_NAME[type]) || '';

/** Gives the name of a connector after its slot, such as "OUT 2-1". It is empty when no card of the device has it. */
export function getInterfaceSlotLabel(sn: string, interfaceId: number): string {
  const slots = Object.values(getDeviceSlotData(readDeviceBaseInfo(sn))).flat();
  for (const { name, connectors } of slots) {
    const place = connectors.findIndex((connector) => connector.interfaceId === interfaceId);
    if (place >= 0) return `${name}-${place + 1}`;
  }
  return '';
}

/** Gives a connector's name as printed on its device. Among several devices, the device's name is added. */
export function nameConnector(sn: string, interfaceId: number, isOneOfSeveral = false): string {
  const label = findInterface(sn, interfaceId)?.auxiliaryInfo.alias || getInterfaceSlotLabel(sn, interfaceId);
  const deviceName = isOneOfSeveral && findKnownDevice(sn)?.deviceName;
  return deviceName ? `${deviceName} ${label}` : label;
}

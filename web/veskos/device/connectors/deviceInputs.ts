import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import { SourceLinkMode } from '../../foundation/enums/source';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { CONTROL_DEVICE_MODELS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { compareByPlace } from './compareByPlace';

export interface InputGroup {
  list: InterfaceRecord[];
}

export interface DeviceInputList {
  sn: string;
  name: string;
  data: InterfaceRecord[];
}

/** One group for each slot, or all inputs in one. */
export type InputGrouping = 'bySlot' | 'together';

type Interfaces = readonly InterfaceRecord[];
type Device = Partial<Pick<DeviceRecord, 'sn' | 'mac' | 'type' | 'modelId' | 'deviceName'>>;

export const isLinked = ({ linkInfo }: Partial<Pick<InterfaceRecord, 'linkInfo'>>) =>
  linkInfo?.isLink === SourceLinkMode.link;

/** Leaves out the linked inputs whose source is plugged into this device. */
export function excludeInterfacesLinkedTo(interfaces: Interfaces, device: Device | undefined): Interfaces {
  const mac = device?.mac?.toLowerCase();
  return interfaces.filter(({ linkInfo }) => {
    const { identify, sn } = linkInfo?.sourceInfo ?? {};
    // `identify` may be only the end of the device's MAC address.
    const hasOwnAddress = identify && mac?.endsWith(identify.toLowerCase());
    return !hasOwnAddress && !(sn && sn === device?.sn);
  });
}

/** Lists the inputs that other devices share with this one. */
export const selectLinkedInterfaces = (interfaces: Interfaces, device: Device | undefined) =>
  excludeInterfacesLinkedTo(interfaces.filter(isLinked), device).toSorted(compareByPlace);

export const getLinkedInterfaces = (sn: string | undefined) =>
  sn ? selectLinkedInterfaces(readDeviceInterfaceList(sn), readDeviceBaseInfo(sn)) : [];

/**
 * Groups the inputs that are plugged into the device, sorted by slot and connector. Inputs that only copy or back up
 * another are left out.
 */
export function groupDeviceInputs(interfaces: Interfaces, { modelId }: Device, grouping: InputGrouping): InputGroup[] {
  const hidesInternalSources = modelId !== undefined && CONTROL_DEVICE_MODELS.includes(modelId);
  const inputs = interfaces.filter((candidate) => {
    const { interfaceType, workMode, type } = candidate.auxiliaryInfo.connectorInfo;
    if (isLinked(candidate) || (hidesInternalSources && type === InterfaceType.InterSource)) return false;
    return interfaceType === InterfaceCategory.Input && workMode === ConnectorBackupRole.main;
  });

  const groups = new Map<number, InputGroup>();
  for (const input of inputs.sort(compareByPlace)) {
    const key = grouping === 'bySlot' ? input.interfaceIdObj.slotId : 0;
    const group = groups.get(key) ?? { list: [] };
    group.list.push(input);
    groups.set(key, group);
  }
  return [...groups.values()];
}

export const getDeviceInputGroups = (device: Device, grouping: InputGrouping = 'bySlot') =>
  device.sn && device.type ? groupDeviceInputs(readDeviceInterfaceList(device.sn), device, grouping) : [];

export const getDeviceInputList = (device: Device): DeviceInputList => ({
  sn: device.sn ?? '',
  name: device.deviceName ?? '',
  data: getDeviceInputGroups(device, 'together')[0]?.list ?? [],
});

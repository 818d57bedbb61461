import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { INTERNAL_SOURCE_MODELS } from '../../foundation/tables/modelLists';
import {
  groupDeviceInputs,
  type InputDevice,
  type InputGroup,
  type InputGrouping,
  putSignalsFirst,
  selectLinkedInterfaces,
} from './inputGroups';

export const getLinkedInterfaces = (sn: string | undefined) =>
  sn ? selectLinkedInterfaces(readDeviceInterfaceList(sn), readDeviceBaseInfo(sn)) : [];

const groupInputs = (device: InputDevice, grouping: InputGrouping) =>
  device.sn && device.type ? groupDeviceInputs(readDeviceInterfaceList(device.sn), device, grouping) : [];

/** Gives the inputs of a device in groups to choose from, in which some models list the signals first. */
export function getDeviceInputGroups(device: InputDevice, grouping: InputGrouping = 'bySlot'): InputGroup[] {
  const groups = groupInputs(device, grouping);
  const hasInternalSources = device.modelId !== undefined && INTERNAL_SOURCE_MODELS.includes(device.modelId);
  return hasInternalSources ? groups.map(({ list }) => ({ list: putSignalsFirst(list) })) : groups;
}

/** Gives the inputs in the order of their connectors. The keys of a desk keep to it, whatever happens to the signals. */
export const getDeviceInputList = (device: InputDevice) => ({
  sn: device.sn ?? '',
  name: device.deviceName ?? '',
  data: groupInputs(device, 'together')[0]?.list ?? [],
});

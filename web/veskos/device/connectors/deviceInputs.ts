import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { groupDeviceInputs, type InputDevice, type InputGrouping, selectLinkedInterfaces } from './inputGroups';

export const getLinkedInterfaces = (sn: string | undefined) =>
  sn ? selectLinkedInterfaces(readDeviceInterfaceList(sn), readDeviceBaseInfo(sn)) : [];

export const getDeviceInputGroups = (device: InputDevice, grouping: InputGrouping = 'bySlot') =>
  device.sn && device.type ? groupDeviceInputs(readDeviceInterfaceList(device.sn), device, grouping) : [];

export const getDeviceInputList = (device: InputDevice) => ({
  sn: device.sn ?? '',
  name: device.deviceName ?? '',
  data: getDeviceInputGroups(device, 'together')[0]?.list ?? [],
});

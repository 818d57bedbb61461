import { deviceManager } from '../../device/core/DeviceManager';
import { isVirtualDevice } from '../../device/project/projectMembers';
import type { OnOff } from '../../foundation/enums/screen';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';

interface EchoGroup {
  /** Whether the group shows inputs of several devices. */
  showMutiDeviceEcho?: boolean;
  signals: readonly (Pick<InterfaceRecord, 'sn'> & Partial<Pick<InterfaceRecord, 'linkInfo'>>)[];
}

export interface InputEcho {
  sn: string;
  echoState: OnOff | undefined;
  layersEcho: DeviceSections[DeviceStoreKey.echoStatusData] | undefined;
  isVirtualDevice: boolean;
}

/** Whose live pictures a group of inputs needs. A linked input has its picture from the device it is plugged into. */
export function getInputEchoParams({ showMutiDeviceEcho = false, signals }: EchoGroup, sn: string): InputEcho[] {
  const echoState = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch);
  const snList = showMutiDeviceEcho ? [...new Set(signals.map(findOriginSn))] : [sn];
  return snList.map((each) => ({
    sn: each,
    echoState,
    layersEcho: deviceManager.getDeviceStoreByKey(each, DeviceStoreKey.echoStatusData),
    isVirtualDevice: isVirtualDevice(each),
  }));
}

function findOriginSn({ sn, linkInfo }: EchoGroup['signals'][number]): string {
  const identify = linkInfo?.sourceInfo?.identify;
  return (identify && deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.baseInfo)?.sn) || sn;
}

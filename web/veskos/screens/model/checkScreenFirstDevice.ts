import { givesData } from '../../device/core/DeviceManager';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../stores/screenStore';

/** Whether the main device of a screen can be asked for its data now. */
export function checkScreenFirstDevice(guid: string): boolean {
  const screen = findScreenByGuid(guid, useScreenStore.getState().allScreen);
  const sn = screen?.deviceList[0]?.sn || screen?.snList[0];
  return sn !== undefined && givesData(readDeviceBaseInfo(sn));
}

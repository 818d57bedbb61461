import { givesData } from '../../device/core/DeviceManager';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { readScreen } from '../stores/screenStore';

/** Whether the main device of a screen can be asked for its data now. */
export function checkScreenFirstDevice(guid: string): boolean {
  const screen = readScreen(guid);
  const sn = screen?.deviceList[0]?.sn || screen?.snList[0];
  return sn !== undefined && givesData(readDeviceBaseInfo(sn));
}

import { DeviceBusinessState, DeviceOnlineState } from '../../../foundation/enums/device';
import type { DeviceRecord } from '../../../foundation/types/device';

/** Chooses what stands in the place of a page's content, if anything. */
export function chooseFrameBranch(device: Pick<DeviceRecord, 'status' | 'online'> | undefined, isVirtual: boolean) {
  if (!device) return 'no-device';
  if (device.status === DeviceBusinessState.invalidState) return 'invalid-state';
  return isVirtual && device.online === DeviceOnlineState.offline ? 'virtual-device-starting' : 'content';
}

import { getDeviceStateTip } from '../../veskos/device/capabilities/deviceState';
import { DeviceBusinessState, DeviceOnlineState } from '../../veskos/foundation/enums/device';
import type { PageMessageId } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';

/** Gives the message id of why a small desk takes no commands now. */
export function findDeskObstacle({ online, status }: SmallDesk): PageMessageId | undefined {
  if (online !== DeviceOnlineState.online) return 'del-current-device-msg';
  return status === DeviceBusinessState.businessFree ? undefined : (getDeviceStateTip(status) ?? 'device-is-busy');
}

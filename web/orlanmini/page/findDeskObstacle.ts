import { getDeviceStateTip } from '../../veskos/device/capabilities/deviceState';
import { DeviceBusinessState as ConsoleState, DeviceOnlineState } from '../../veskos/foundation/enums/device';
import { memberName } from '../../veskos/foundation/enums/memberName';
import type { PageMessageId } from '../messages/lookup';
import { DeviceBusinessState } from '../model/enums';
import type { SmallDesk } from '../stores/miniPageStore';

/** Gives the message id of why a small desk takes no commands now. */
export function findDeskObstacle({
  online,
  status,
}: Pick<SmallDesk, 'online'> & Partial<Pick<SmallDesk, 'status'>>): PageMessageId | undefined {
  if (online !== DeviceOnlineState.online) return 'del-current-device-msg';
  // The state is found by its name, because the texts are those of the console, whose numbers differ.
  const state = memberName(DeviceBusinessState, status);
  return state === 'businessFree' ? undefined : (getDeviceStateTip(state && ConsoleState[state]) ?? 'device-is-busy');
}

import { DeviceOnlineState, DeviceBusinessState as State } from '../../veskos/foundation/enums/device';
import type { PageMessageId } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';

const TIPS: Partial<Record<State, PageMessageId>> = {
  [State.loading]: 'device-loading-tip',
  [State.underUpgrade]: 'device-upgrade-status',
  [State.theDeviceIsBeingRestoredToFactoryDefaults]: 'device-info-reset-setting',
};

/** Gives the message id of why a small desk takes no commands now. */
export function findDeskObstacle({ online, status }: SmallDesk): PageMessageId | undefined {
  if (online !== DeviceOnlineState.online) return 'del-current-device-msg';
  return status === State.businessFree ? undefined : (TIPS[status] ?? 'device-is-busy');
}

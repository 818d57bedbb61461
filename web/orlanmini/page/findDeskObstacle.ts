import { DeviceOnlineState } from '../../veskos/foundation/enums/device';
import type { PageMessageId } from '../messages/lookup';
import { DeviceBusinessState } from '../model/enums';
import type { SmallDesk } from '../stores/miniPageStore';

/** What keeps a small desk busy, as far as there is more to say than that. */
const BUSY_TIPS: Readonly<Partial<Record<number, PageMessageId>>> = {
  [DeviceBusinessState.loading]: 'device-loading-tip',
  [DeviceBusinessState.underUpgrade]: 'device-upgrade-status',
  [DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults]: 'device-info-reset-setting',
  [DeviceBusinessState.isInTheCompressedLog]: 'log-exporting-tips',
  [DeviceBusinessState.deviceSelfChecking]: 'device-checking-loading-tip',
  [DeviceBusinessState.isApplyRestore]: 'apply-resotre-top',
  [DeviceBusinessState.isCreateRestore]: 'create-restore-tip',
};

/** Gives the message id of why a small desk takes no commands now. */
export function findDeskObstacle({ online, status }: SmallDesk): PageMessageId | undefined {
  if (online !== DeviceOnlineState.online) return 'del-current-device-msg';
  const state = Number(status);
  return state === DeviceBusinessState.businessFree ? undefined : (BUSY_TIPS[state] ?? 'device-is-busy');
}

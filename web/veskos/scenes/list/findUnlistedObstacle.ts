import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { namesOf } from '../switching/tellOperator';

/**
 * Why no preset can be renamed or deleted yet. Each device lists only its own share of a preset, so any device that
 * is still to list its presets may have one more.
 */
export function findUnlistedObstacle(): string | undefined {
  const snList = listAwaitedDevices([DeviceStoreKey.presetList]);
  return snList.length > 0 ? `${namesOf(snList)}: ${formatMessage({ id: 'preset-list-unknown' })}` : undefined;
}
